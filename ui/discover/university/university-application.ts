/** Validates and submits the application to open a school's community. */
import { answerOf, getErrorMessage } from '../../service/client.ts';
import { postApiUniversitiesApplications, type UniversityApplication } from '../../service/operations/universities.ts';
import { toast } from '../../service/window/toast-store.ts';

/** `student_type` is the index in this list. */
export const STUDENT_TYPES = ['专科在校生', '在校本科生', '在校研究生'];

/**
 * Applied through the text area's `maxLength` and shown in its counter; `readApplication` tests
 * just the lower limit.
 */
export const LONGEST_REASON = 300;
const SHORTEST_REASON = 20;
const VERIFICATION_REQUIRED = 134001;

/**
 * The form differs from the request in two ways: the student type may still be missing, and the
 * consent is kept here but not sent.
 */
export type ApplicationForm = Omit<UniversityApplication, 'student_type'> & {
  student_type?: number;
  accepted: boolean;
};

/** Returns the application, or the first validation error. */
export function readApplication({ accepted, student_type, ...form }: ApplicationForm): UniversityApplication | string {
  // Province and city come from fixed lists and need no trimming.
  const texts = {
    ...form,
    school_name: form.school_name.trim(),
    contact: form.contact.trim(),
    reason: form.reason.trim(),
  };
  // One message covers any empty text, province and city included, and a short reason. Length is
  // counted after trimming: 22 characters of which 3 are trailing spaces count as 19 and are
  // refused.
  if (Object.values(texts).includes('') || texts.reason.length < SHORTEST_REASON) {
    return '请完整填写申请信息，申请理由不少于 20 字';
  }
  // Compared with undefined because 0, the first student type, is a valid choice.
  if (student_type === undefined) return '请选择在校身份';
  return accepted ? { ...texts, student_type } : '请先阅读并同意高校社区创建管理规范';
}

export async function submitUniversityApplication(
  body: UniversityApplication,
): Promise<'submitted' | 'real-name-required' | 'failed'> {
  try {
    await answerOf(postApiUniversitiesApplications({ body }));
    toast('success', '建校申请已提交，请等待审核');
    return 'submitted';
  } catch (error) {
    // `Object(error)` makes reading `code` possible even if null or undefined was thrown. No toast
    // appears here, since the caller answers this outcome by opening the verification.
    if (Object(error).code === VERIFICATION_REQUIRED) return 'real-name-required';
    toast('error', getErrorMessage(error, '建校申请提交失败，请稍后再试'));
    return 'failed';
  }
}
