import { copyTextToClipboard } from '../../kit/clipboard.ts';
import { toast } from './toast-store.ts';

/** Copies a text and shows a toast with the result: `onClick={() => copyText(guild.sid, '已复制服务器 ID')}`. */
export async function copyText(text: string, done = '已复制', failed = '复制失败，请重试'): Promise<boolean> {
  const copied = await copyTextToClipboard(text);
  if (copied) toast('success', done);
  else toast('error', failed);
  return copied;
}
