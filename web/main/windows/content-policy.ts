import { createHash } from 'node:crypto';
import type { Settings } from '../../../bridge/settings.ts';

/** A CSP source: origin and path for a script, origin for a host; invalid URLs are left out. */
function sourceOf(address: string, { withPath = false } = {}): string {
  if (!URL.canParse(address)) return '';
  const { origin, pathname } = new URL(address);
  return withPath ? origin + pathname : origin;
}

/** The browser hashes a script after parsing, with LF line endings. */
const inlineScriptHashes = (html: string): string[] =>
  [...html.matchAll(/<script>(.*?)<\/script>/gs)].map(
    ([, code = '']) => `'sha256-${createHash('sha256').update(code.replaceAll('\r\n', '\n')).digest('base64')}'`,
  );

/**
 * A page's Content Security Policy. The cloud SDKs start workers from blobs, and the noise reduction needs `eval`.
 * The WeChat script is downloaded code, which only the login window may run.
 */
export function contentPolicy(html: string, settings: Settings, { forLoginWindow = false }): string {
  const service = sourceOf(settings.SERVICE_BASE_URL);
  const hosts = [service, service.replace(/^http/, 'ws'), sourceOf(settings.STORAGE_BASE_URL)];
  const scripts = [
    ...inlineScriptHashes(html),
    forLoginWindow ? sourceOf(settings.WECHAT_LOGIN_SCRIPT_URL, { withPath: true }) : '',
    sourceOf(`${settings.TRTC_ASSETS_PATH.replace(/\/$/, '')}/`, { withPath: true }),
  ];
  return [
    "default-src 'self'",
    `script-src 'self' blob: 'unsafe-eval' ${scripts.join(' ')}`,
    "style-src 'self' 'unsafe-inline'",
    "img-src 'self' data: blob: https: http:",
    "media-src 'self' data: blob: https: http:",
    `connect-src 'self' data: blob: https: wss: ${hosts.join(' ')}`,
    `frame-src https: ${service}`,
    "object-src 'none'",
    "base-uri 'none'",
    "form-action 'none'",
  ].join('; ');
}
