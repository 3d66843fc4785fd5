// Accepts, rejects and ends friendships through the chat SDK, then refreshes the service's friend list. Each function
// resolves to whether it succeeded.
import { refreshFriends } from '../../service/people/friend-queries.ts';
import { getDirectConversationId } from '../formats/conversation-id.ts';
import { getIM } from '../session/im.ts';
import { imErrorCode, TYPES } from '../session/sdk.ts';
import { conversationList } from './conversation-list.ts';

/** The request was already answered or withdrawn elsewhere. */
const NO_SUCH_REQUEST = 30614;

export async function acceptFriend(userID: string): Promise<boolean> {
  const im = getIM();
  if (!im) return false;
  try {
    await im.acceptFriendApplication({ userID, type: TYPES.SNS_APPLICATION_AGREE_AND_ADD });
  } catch (error) {
    if (imErrorCode(error) === NO_SUCH_REQUEST) void conversationList.reload();
    else console.error('[IM] acceptFriendApplication 失败:', error);
    return false;
  }
  readAgain();
  return true;
}

export async function refuseFriend(userID: string): Promise<boolean> {
  const im = getIM();
  if (!im) return false;
  try {
    await im.refuseFriendApplication({ userID });
  } catch (error) {
    console.error('[IM] refuseFriendApplication 失败:', error);
    return false;
  }
  readAgain();
  return true;
}

function readAgain() {
  void conversationList.reload();
  void refreshFriends();
}

export async function removeFriend(userID: string, clearHistory: boolean): Promise<boolean> {
  const im = getIM();
  if (!im) return false;
  try {
    const { data } = await im.deleteFriend({ userIDList: [userID], type: TYPES.SNS_DELETE_TYPE_BOTH });
    // The SDK reports a refusal inside a successful response.
    if (data.failureUserIDList?.length) throw data.failureUserIDList[0];
  } catch (error) {
    console.error('[IM] deleteFriend 失败:', error);
    return false;
  }
  if (clearHistory) {
    const conversationIDList = [getDirectConversationId(userID)];
    try {
      await im.deleteConversation({ conversationIDList, clearHistoryMessage: true });
    } catch (error) {
      console.warn('[ChatContent] 删除会话失败:', error);
    }
  }
  void refreshFriends();
  return true;
}
