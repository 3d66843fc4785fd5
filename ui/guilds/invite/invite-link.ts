import { singleFlight } from '../../kit/flow.ts';
import { textOf } from '../../kit/record.ts';
import { createStore, type Observable } from '../../kit/store.ts';
import { answerOf, getErrorMessage } from '../../service/client.ts';
import type { InviteCreateBody } from '../../service/guild/guild-invite.ts';
import { postApiGuildInviteLinks } from '../../service/operations/guild-invite-links.ts';

const INCOMPLETE = '邀请信息不完整';
const FAILED = '邀请链接生成失败';

export interface InviteLink extends Observable<{ link: string; error: string; creating: boolean }> {
  /** Returns the link, creating it first if there is none yet. */
  ensure(): Promise<string>;
}

const createAtService = async (body: InviteCreateBody) =>
  textOf((await answerOf(postApiGuildInviteLinks({ body })))?.invite_link);

/** The link for one target and expiry. Each choice gets a new object, so a stale response can't overwrite it. */
export function createInviteLink(body: InviteCreateBody | undefined, create = createAtService): InviteLink {
  const { get, set, subscribe } = createStore({
    link: '',
    error: body ? '' : INCOMPLETE,
    creating: body !== undefined,
  });
  const ensure = singleFlight(async () => {
    if (get().link) return get().link;
    if (!body) throw new Error(INCOMPLETE);
    set({ link: '', error: '', creating: true });
    try {
      const link = await create(body);
      if (!link) throw new Error(FAILED);
      set({ link, error: '', creating: false });
      return link;
    } catch (error) {
      set({ link: '', error: getErrorMessage(error, FAILED), creating: false });
      throw error;
    }
  });
  return { get, subscribe, ensure };
}
