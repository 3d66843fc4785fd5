import { type ChatClient, imErrorCode, TYPES } from '../session/sdk.ts';

const ALREADY_MEMBER = 10013;
const NO_SUCH_GROUP = [10010, 10015];
const CLOUD_BUSY = 10002;

export interface JoinGroupOptions {
  groupId: string;
  /** The prefix for console messages. */
  tag: string;
  /** If set, a group that can't be joined is created under this name. */
  createAs?: string;
  /** Retries the creation once if the server was busy. */
  triesTwice?: boolean;
}

/** Joins a chat group. Never rejects: a failure surfaces when the history is loaded. */
export async function joinGroup(
  im: ChatClient,
  { groupId, tag, createAs, triesTwice = false }: JoinGroupOptions,
  isOver: () => boolean,
): Promise<void> {
  async function join(): Promise<boolean> {
    try {
      await im.joinGroup({ groupID: groupId });
      return true;
    } catch (error) {
      const code = imErrorCode(error) ?? 0;
      if (code === ALREADY_MEMBER) return true;
      if (createAs === undefined || !NO_SUCH_GROUP.includes(code)) console.error(`[${tag}] joinGroup 失败:`, error);
      return false;
    }
  }

  if ((await join()) || createAs === undefined || isOver()) return;

  const create = async () =>
    im.createGroup({
      type: TYPES.GRP_MEETING,
      groupID: groupId,
      name: createAs,
      joinOption: TYPES.JOIN_OPTIONS_FREE_ACCESS,
    });
  console.warn(`[${tag}] 群组不存在，客户端兜底创建:`, groupId);
  await create().catch(async (error) => {
    if (!triesTwice || imErrorCode(error) !== CLOUD_BUSY) return console.error(`[${tag}] 兜底创建群组失败:`, error);
    console.warn(`[${tag}] createGroup 10002，立即重试`);
    await create().catch((again) => console.error(`[${tag}] 兜底创建群组重试仍失败:`, again));
  });
  // Join even if the creation failed: another member may have created the group at the same moment.
  if (!isOver()) await join();
}
