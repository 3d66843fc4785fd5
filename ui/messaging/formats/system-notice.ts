// System notices, which the service sends as chat messages from its own account.
import { readRecord, trimmedText } from '../../kit/record.ts';

export const SYSTEM_MESSAGE_NAME = '系统通知';
export const SYSTEM_MESSAGE_AVATAR = '/images/chat/icons/icon-system-message.svg';

interface SystemNotice {
  msg_type: 'system.notification';
  notification_id?: number;
  title: string;
  content: string;
  image_url: string;
  action_text: string;
  link_url: string;
  zovo_url: string;
}

type OrderText = [title: string, content: string, role: 'coach' | 'user'];

const ORDER_TEXTS = new Map<unknown, OrderText>([
  ['notify.new_order', ['有新的陪玩订单', '请打开订单查看，并在接单截止时间前处理。', 'coach']],
  ['notify.order_accepted', ['陪玩已接单', '可进入订单联系对方或加入语音房。', 'user']],
  ['notify.order_started', ['陪玩服务已开始', '请打开订单查看服务进度。', 'user']],
  ['notify.order_completed', ['陪玩服务已结束', '请核对本次服务并在订单内确认完成。', 'user']],
]);
const ORDER_CONFIRMED: OrderText = ['订单已确认完成', '用户已确认服务完成，可打开订单查看。', 'coach'];

export const isSystemMessageAccount = (accountId: unknown): boolean => String(accountId) === 'administrator';

/** Parses a notice from a message's payload; undefined if it is incomplete. */
export function parseSystemNotificationPayload(payload: unknown): SystemNotice | undefined {
  const record = readRecord(payload);
  if (!record) return undefined;

  const confirmed = record.msg_type === 'notify.order_completed' && record.status === 'confirmed';
  const order = confirmed ? ORDER_CONFIRMED : ORDER_TEXTS.get(record.msg_type);
  if (order) {
    const [title, content, role] = order;
    const id = Number(record.order_id);
    if (!Number.isSafeInteger(id) || id < 1) return undefined;
    const target = `service-order?id=${id}&role=${role}`;
    return {
      msg_type: 'system.notification',
      title,
      content,
      image_url: SYSTEM_MESSAGE_AVATAR,
      action_text: '查看订单',
      link_url: `/${target}`,
      zovo_url: `zovo://${target}`,
    };
  }

  const [title, content, image_url] = [record.title, record.content, record.image_url].map(trimmedText);
  if (record.msg_type !== 'system.notification' || !title || !content || !image_url) return undefined;
  return {
    msg_type: 'system.notification',
    ...(typeof record.notification_id === 'number' && { notification_id: record.notification_id }),
    title,
    content,
    image_url,
    action_text: trimmedText(record.action_text),
    link_url: trimmedText(record.link_url),
    zovo_url: trimmedText(record.zovo_url),
  };
}
