/** WeChat login: a QR code in WeChat's iframe, whose callback page posts the result to this window. */
import { isText, readRecord, type UnknownRecord } from '../../kit/record.ts';
import type { SignedIn } from '../../service/operations/auth.ts';
import { settings } from '../../service/settings.ts';

export interface WeChatLoginConfig {
  appid: string;
  redirect_uri: string;
  state: string;
  scope?: string;
}

export interface WeChatLoginResult extends Partial<SignedIn> {
  bound?: boolean;
  /** Given when the account has no phone number yet. */
  temp_token?: string;
}

/** The service returns the configuration either bare or in an envelope. */
export function readWeChatConfig(answer: unknown): WeChatLoginConfig | undefined {
  const record = readRecord(answer);
  const config = record?.appid || record?.redirect_uri ? record : readRecord(record?.data);
  const complete = [config?.appid, config?.redirect_uri, config?.state].every(isText);
  return complete ? (config as unknown as WeChatLoginConfig) : undefined;
}

/** Reads a window message as a login result or an error text; undefined if it is unrelated. */
export function readWeChatCallback(
  { origin, data }: Pick<MessageEvent, 'origin' | 'data'>,
  config: WeChatLoginConfig,
): { error: string } | { result: WeChatLoginResult } | undefined {
  if (!URL.canParse(config.redirect_uri) || origin !== new URL(config.redirect_uri).origin) return undefined;
  const message: UnknownRecord = typeof data === 'object' ? (readRecord(data) ?? {}) : {};
  const { source, state, error } = message;
  const result = typeof message.data === 'object' ? readRecord(message.data) : undefined;
  if (source !== 'zovo-wechat-callback' || (!result && !isText(error))) return undefined;
  if (state !== config.state) return { error: '授权状态无效，请重新获取' };
  return isText(error) ? { error: error as string } : { result: result as WeChatLoginResult };
}

interface WxLoginOptions {
  self_redirect: boolean;
  id: string;
  appid: string;
  scope: string;
  redirect_uri: string;
  state: string;
  style: string;
  stylelite: number;
}

const page = globalThis as { WxLogin?: new (options: WxLoginOptions) => unknown };

let script: Promise<void> | undefined;

/** Loaded once per page; a failure stays cached until the page is reloaded. */
const loadScript = () =>
  (script ??= new Promise<void>((resolve, reject) => {
    const element = document.createElement('script');
    element.src = settings.WECHAT_LOGIN_SCRIPT_URL;
    element.async = true;
    element.onload = () => resolve();
    element.onerror = reject;
    document.head.append(element);
  }));

/** Mounts the QR code iframe in the element with that id. */
export async function showWeChatCode(id: string, config: WeChatLoginConfig, signal: AbortSignal): Promise<void> {
  if (!page.WxLogin) await loadScript();
  signal.throwIfAborted();
  if (!page.WxLogin) throw new Error('The WeChat script defines no WxLogin');
  const redirect = new URL(config.redirect_uri);
  redirect.searchParams.set('bridge_origin', location.origin);
  new page.WxLogin({
    self_redirect: true,
    id,
    appid: config.appid,
    scope: config.scope || 'snsapi_login',
    redirect_uri: encodeURIComponent(redirect.href),
    state: config.state,
    style: 'white',
    stylelite: 1,
  });
  const frame = document.getElementById(id)?.querySelector('iframe');
  frame?.setAttribute('allowtransparency', 'true');
  if (frame) frame.style.background = 'transparent';
}
