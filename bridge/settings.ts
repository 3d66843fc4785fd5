/** The service addresses of this installation; each can be set at build time in the environment or in `.env`. */
export interface Settings {
  /** Origin of the web service. */
  SERVICE_BASE_URL: string;
  /** Public origin of stored files. */
  STORAGE_BASE_URL: string;
  WECHAT_LOGIN_SCRIPT_URL: string;
  USER_AGREEMENT_URL: string;
  PRIVACY_POLICY_URL: string;
  /** Folder of the update feed. */
  UPDATE_FEED_URL: string;
  /** Folder from which the voice SDK loads its assets; the build copies them next to the pages. */
  TRTC_ASSETS_PATH: string;
  WEBSITE_URL: string;
  /** Address of the web version; when empty, the page's own origin, or in the desktop client the service's. */
  WEB_BASE_URL: string;
  /** URL prefix of invite links; the invite code is appended. */
  INVITE_BASE_URL: string;
  /** The public site for looking up a student's online verification report. */
  CHSI_URL: string;
  /** The QQ number of the customer service. */
  SUPPORT_QQ: string;
  /** Where users appeal against a deduction of credit, and ask about the terms. */
  OPERATOR_CONTACT_EMAIL: string;
  /** The user id of the customer service's account. */
  CUSTOMER_SERVICE_USER_ID: string;
}

/** Settings that point every address at the stand-in service. */
export const localSettings = (service: string): Settings => ({
  SERVICE_BASE_URL: service,
  STORAGE_BASE_URL: `${service}/storage`,
  WECHAT_LOGIN_SCRIPT_URL: `${service}/wechat/login.js`,
  USER_AGREEMENT_URL: `${service}/legal/terms`,
  PRIVACY_POLICY_URL: `${service}/legal/privacy`,
  UPDATE_FEED_URL: `${service}/updates`,
  TRTC_ASSETS_PATH: '/trtc',
  WEBSITE_URL: service,
  WEB_BASE_URL: '',
  INVITE_BASE_URL: `${service}/i`,
  CHSI_URL: 'https://www.chsi.com.cn/xlcx/bgcx.jsp',
  SUPPORT_QQ: '00000000',
  OPERATOR_CONTACT_EMAIL: 'support@zovo.example',
  CUSTOMER_SERVICE_USER_ID: '1000',
});

export const defaultSettings = localSettings('http://127.0.0.1:4810');

/** Reads the known settings from a record such as `process.env`; missing or empty values use the fallback. */
export function readSettings(source: Record<string, unknown>, fallback: Settings = defaultSettings): Settings {
  const entries = Object.entries(fallback).map(([name, value]) => {
    const given = source[name];
    return [name, typeof given === 'string' && given !== '' ? given : value];
  });
  return Object.fromEntries(entries) as Settings;
}

/** The script `/settings.js`, which every page loads first, so that the settings are available synchronously. */
export const settingsScript = (settings: Settings): string =>
  `globalThis.zovoSettings=${JSON.stringify(settings).replaceAll('<', '\\u003c')};`;
