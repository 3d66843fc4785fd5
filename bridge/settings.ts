/** Where this installation finds its services; each can be set in the environment or in a file `.env` when building. */
export interface Settings {
  /** Origin of the web service. */
  SERVICE_BASE_URL: string;
  /** Origin under which stored files are public. */
  STORAGE_BASE_URL: string;
  WECHAT_LOGIN_SCRIPT_URL: string;
  USER_AGREEMENT_URL: string;
  PRIVACY_POLICY_URL: string;
  /** Folder of the update feed. */
  UPDATE_FEED_URL: string;
  /** Folder from which the voice SDK takes its own files; the build puts them beside the pages. */
  TRTC_ASSETS_PATH: string;
  WEBSITE_URL: string;
  /** Origin of the pages on the web; when empty, the one that a page was loaded from. */
  WEB_BASE_URL: string;
  /** What the code of an invite is put behind. */
  INVITE_BASE_URL: string;
  /** Where anybody can look up a student's online verification report. */
  CHSI_URL: string;
  /** The QQ number of the customer service. */
  SUPPORT_QQ: string;
  /** Where users appeal against a deduction of credit, and ask about the terms. */
  OPERATOR_CONTACT_EMAIL: string;
  /** The user id of the customer service's account. */
  CUSTOMER_SERVICE_USER_ID: string;
}

/** Everything at the stand-in service. */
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

/** Takes the known settings out of a record of texts, such as an environment; what is missing or empty falls back. */
export function readSettings(source: Record<string, unknown>, fallback: Settings = defaultSettings): Settings {
  const entries = Object.entries(fallback).map(([name, value]) => {
    const given = source[name];
    return [name, typeof given === 'string' && given !== '' ? given : value];
  });
  return Object.fromEntries(entries) as Settings;
}

/** The script `/settings.js` that every page loads before its own: the pages know the settings without asking. */
export const settingsScript = (settings: Settings): string =>
  `globalThis.zovoSettings=${JSON.stringify(settings).replaceAll('<', '\\u003c')};`;
