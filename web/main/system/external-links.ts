/*
 * Takes link addresses sent by the pages and passes the acceptable ones to the system's default
 * handler.
 */
import { shell as system } from 'electron';
import { IpcChannels } from '../../../bridge/channels.ts';
import { listen } from '../ipc.ts';

export function isWebAddress(address: string): boolean {
  // `canParse` comes first because `new URL` throws on text without a scheme, such as `a.example`.
  // Parsing puts the scheme in lower case, so `HTTPS:` matches too.
  return URL.canParse(address) && /^https?:$/.test(new URL(address).protocol);
}

/** Only web addresses are handed to the system: other schemes start programs. */
export function registerExternalLinks(): void {
  listen(IpcChannels.externalLink, (_event, link) => {
    if (typeof link !== 'string') {
      console.warn('[main] 拒绝打开无效外链参数:', link);
      return;
    }
    const address = link.trim();
    if (isWebAddress(address)) {
      system.openExternal(address).catch((error) => console.error('[main] 外部链接打开失败:', error));
    } else if (address) console.warn('[main] 拒绝打开不支持的外链协议:', address);
  });
}
