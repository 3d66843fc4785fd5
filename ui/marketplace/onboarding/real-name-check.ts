/** The wizard's real-name check. Name and number pass through here into the request, and nowhere else. */
import { queryOptions } from '@tanstack/react-query';
import { answerOf, getErrorMessage } from '../../service/client.ts';
import { getApiUserInfo, postApiUserIdCardCheck } from '../../service/operations/user.ts';

const ID_LENGTH = 18;
const NOT_PASSED = '实名认证未通过，请核对本人真实姓名和身份证号码后重试。';

const MISMATCHES: Record<number, string | undefined> = {
  1: '姓名与身份证号码不一致，请核对本人真实姓名和身份证号码后重试。',
  2: '未查询到匹配的身份信息，请核对姓名和身份证号码后重试。',
};

/** Fetched at every opening of the wizard: users who are already verified skip the check. */
export const identityQuery = queryOptions({
  queryKey: ['current-user-identity'],
  queryFn: ({ signal }) => answerOf(getApiUserInfo({ signal })),
  gcTime: 0,
  retry: false,
  meta: { silent: true },
});

export const limitIdNumber = (text: string): string => text.replace(/[^\dXx]/g, '').slice(0, ID_LENGTH);

function failureText(failure: unknown): string {
  // Browser errors have a name other than "Error"; they mean that no response arrived.
  if (failure instanceof Error && failure.name !== 'Error') return '网络连接失败，请检查网络后重新提交认证。';
  const { status, code } = Object(failure);
  if (status === 401 || code === 10002) return '登录已失效，请重新登录后认证。';
  if (status === 429 || code === 10004) return getErrorMessage(failure, '认证请求过于频繁，请稍后重试。');
  if (status >= 500 || code === 10005) return '实名认证服务暂时不可用，请稍后重试。';
  if (code === 10001 || status === 400 || status === 422) return NOT_PASSED;
  return '实名认证未完成，请稍后重新提交。';
}

/** Throws the message to show unless name and number match. */
export async function submitRealNameCheck(name: string, idNumber: string): Promise<void> {
  const body = { name: name.trim(), idcard: idNumber.trim().toUpperCase() };
  if (!body.name || !/^\d{17}[\dX]$/.test(body.idcard)) throw new Error('请填写真实姓名和18位身份证号码。');
  const answer = await answerOf(postApiUserIdCardCheck({ body })).catch((failure) => {
    throw new Error(failureText(failure));
  });
  if (answer?.consistent !== true) throw new Error(MISMATCHES[Number(answer?.result)] ?? NOT_PASSED);
}
