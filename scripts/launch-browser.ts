import { type Browser, chromium } from 'playwright-core';
import { LEAN_BROWSER_FLAG, MEDIA_FLAGS, settings, UNWANTED_FLAGS } from '../standins/electron/browser.ts';

/** The last build may hold the real SDKs, which dial out as soon as they are created. */
const LOOPBACK_ONLY_FLAGS = [
  '--host-resolver-rules=MAP * ~NOTFOUND, EXCLUDE 127.0.0.1, EXCLUDE localhost',
  '--no-proxy-server',
];

/** A headless browser for tests, benchmarks and scripts, with a fake microphone and every outside host blocked. */
export function launchBrowser(): Promise<Browser> {
  return chromium.launch({
    executablePath: settings.chromium,
    ignoreDefaultArgs: UNWANTED_FLAGS,
    args: [...LOOPBACK_ONLY_FLAGS, LEAN_BROWSER_FLAG, ...MEDIA_FLAGS],
  });
}
