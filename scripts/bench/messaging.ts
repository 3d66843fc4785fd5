/*
 * Times the conversion of 10,000 chat messages into records, directly in the script's own process
 * without a browser. The messages are built once from a few templates, and each round converts the
 * same array again. The median of the rounds is reported.
 */
import { imMessageToChatMessage } from '../../ui/messaging/formats/chat-message.ts';
import { type IMMessage, TYPES } from '../../ui/messaging/session/sdk.ts';
import { type Figure, median } from './figure.ts';

const reply = JSON.stringify({ replyToId: '1-1', replyToAuthor: '阿飞', replyToContent: '今晚还打吗？' });
const kinds: Partial<IMMessage>[] = [
  { type: TYPES.MSG_TEXT, payload: { text: '晚点带你跑两把，我背包里还有三张卡' } },
  { type: TYPES.MSG_TEXT, payload: { text: '打！' }, cloudCustomData: reply },
  { type: TYPES.MSG_TEXT, payload: { text: 'https://zovo.example/i/abc123' } },
  {
    type: TYPES.MSG_IMAGE,
    payload: {
      imageInfoArray: [
        { size: 9, url: 'a' },
        { size: 3, url: 'b' },
      ],
    },
  },
  { type: TYPES.MSG_FILE, payload: { fileName: 'a.zip', fileSize: 2048, fileUrl: 'a' } },
  { type: TYPES.MSG_CUSTOM, payload: { data: '{"msg_type":"invite_link","server_name":"夜航船","invite_link":"a"}' } },
];

const ROUNDS = 9;

export async function measure(): Promise<Figure[]> {
  // The templates repeat in turn: with six of them, messages 0, 6 and 12 are plain text and
  // messages 1, 7 and 13 are replies.
  const messages = Array.from({ length: 10_000 }, (_, index) => {
    const common = {
      ID: `8-${index}`,
      from: '8',
      nick: '阿飞',
      avatar: 'avatar/8.webp',
      time: 1_780_000_000 + index * 40,
    };
    return { ...common, conversationID: 'GROUPch_1', ...kinds[index % kinds.length] } as IMMessage;
  });
  const times = Array.from({ length: ROUNDS }, () => {
    const start = performance.now();
    const rows = messages.map((message) => imMessageToChatMessage(message, '7'));
    const time = performance.now() - start;
    // Checked after the clock has stopped. A conversion that yields nothing would otherwise pass
    // as a fast one.
    if (rows.some((row) => !row)) throw new Error('Not every message became a record');
    return time;
  });
  return [{ name: 'Turning 10,000 messages into records', value: median(times), unit: 'ms', aim: 50 }];
}
