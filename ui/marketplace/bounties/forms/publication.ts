/** The form of a new bounty: its defaults, its validation, and the pending publication. */
import { money } from '../../../service/companion/companion.ts';
import { refreshQueries } from '../../../service/query-client.ts';
import { actionsOn } from '../../parts/record-actions.ts';
import type { NewBounty } from '../bounty-requests.ts';

export interface BountyPublishTerms {
  /** Cents. */
  balance?: number;
  /** The platform's share of the reward, as a fraction. */
  fee_rate?: number;
}

export interface PublishForm extends Pick<NewBounty, 'game' | 'title' | 'type' | 'target' | 'time'> {
  description: string;
  /** Local time, as a `datetime-local` field holds it. */
  deadline: string;
  /** Whole yuan, as typed. */
  reward: string;
}

const DAY = 86_400_000;

function localMinute(time: number): string {
  const offset = new Date(time).getTimezoneOffset() * 60_000;
  return new Date(time - offset).toISOString().slice(0, 16);
}

export const defaultPublishForm = (now = Date.now()): PublishForm => ({
  title: '今晚一起冲分，找靠谱队友',
  description: '希望找到沟通顺畅、愿意配合的队友，开局时间可以提前沟通。',
  game: 'delta',
  type: '陪玩上分',
  target: '钻石Ⅳ–钻石Ⅰ',
  time: '今天 20:00–23:00',
  deadline: localMinute(now + DAY),
  reward: '50',
});

export const rewardDigits = (typed: string): string => typed.replace(/\D/g, '').slice(0, 4);

export function escrowLine({ balance = 0, fee_rate = 0 }: BountyPublishTerms, reward: string): string {
  const cents = Math.round(Number(reward) * 100);
  // Rounded first: 100 * 0.29 is a little less than 29.
  const fee = Math.floor(Number((cents * fee_rate).toFixed(6)));
  return (
    `可用余额 ¥${money(balance)}；发布时托管 ¥${money(cents)}。平台服务费 ${(fee_rate * 100).toFixed(2)}%，` +
    `预计接单者到账 ¥${money(cents - fee)}。关闭或招募超时退回原余额。`
  );
}

/** Throws the first validation error. `terms` is undefined while loading, and after a failed fetch. */
export function checkedBounty(form: PublishForm, terms: BountyPublishTerms | undefined): NewBounty {
  const { game, type, target, time } = form;
  const [title, description] = [form.title.trim(), form.description.trim()];
  const [amount, deadline] = [Number(form.reward), new Date(form.deadline)];
  if (title.length < 4) throw new Error('任务标题至少填写 4 个字');
  if (description.length < 8) throw new Error('请补充更完整的任务说明');
  if (!Number.isInteger(amount) || amount < 1) throw new Error('请输入有效的赏金金额');
  if (!(deadline.getTime() > Date.now())) throw new Error('请选择未来的报名截止时间');
  if (!terms) throw new Error('请先读取余额及平台费率');
  if ((terms.balance ?? 0) < amount * 100) throw new Error('余额不足，无法托管赏金');
  const applicationDeadline = deadline.toISOString();
  return { game, title, description, region: '全区服 / 全区服', type, target, time, amount, applicationDeadline };
}

/** Outlives its dialog, so that reopening that can't escrow a reward twice. */
export const publicationOf = (viewerId: string | undefined) => actionsOn('publication', viewerId);

/** The last form that each viewer submitted. */
const submitted = new Map<string | undefined, PublishForm>();

export const isSubmitted = (viewerId: string | undefined, form: PublishForm) => submitted.get(viewerId) === form;

/** The submitted form as long as its outcome is unknown: looking for its bounty elsewhere must not cost the typed text. */
export function initialPublishForm(viewerId: string | undefined): PublishForm {
  const { pending, failure } = publicationOf(viewerId).state.get();
  const last = pending || failure ? submitted.get(viewerId) : undefined;
  return last ?? defaultPublishForm();
}

interface Submission {
  viewerId: string | undefined;
  form: PublishForm;
  terms: BountyPublishTerms | undefined;
  onPublish: (bounty: NewBounty, onLate: () => void) => Promise<void>;
}

export async function submitBountyPublish({ viewerId, form, terms, onPublish }: Submission): Promise<void> {
  const publication = publicationOf(viewerId);
  if (publication.state.get().pending) return;
  let bounty: NewBounty;
  try {
    bounty = checkedBounty(form, terms);
  } catch (failure) {
    return publication.fail(failure);
  }
  submitted.set(viewerId, form);
  const notice = '上一份悬赏已发布，可在“我的悬赏”中查看';
  const onLate = () => publication.state.set({ pending: '', notice });
  const succeeded = await publication.run('publish', () => onPublish(bounty, onLate), { notice });
  // The service may have refused because of the balance.
  if (!succeeded) void refreshQueries(['bounty-publish-terms']);
}
