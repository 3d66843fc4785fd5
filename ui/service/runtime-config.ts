/** Runtime configuration from the service: texts, lists and feature flags, merged over the built-in defaults. */

import { useQuery } from '@tanstack/react-query';
import { useMemo } from 'react';
import { isText, readRecord, type UnknownRecord } from '../kit/record.ts';
import { desktop } from './desktop.ts';
import { fetchInTime } from './fetch-in-time.ts';
import { cdnUrl } from './pictures/cdn-url.ts';
import { getToken } from './session/tokens.ts';
import { settings } from './settings.ts';
import { readStored, writeStored } from './storage.ts';

interface ClientBootstrapConfig {
  revision?: string;
  sections: UnknownRecord;
}

export interface FeatureFlag {
  key: string;
  enabled: boolean;
}

const FEATURE_FLAG_KEYS = [
  'accelerator_service',
  'accelerator_cdk_redeem',
  'energy_supply_station',
  'shop_exchange',
  'invite_activity',
  'university_community',
  'customer_service',
  'community_read_only',
] as const;
export type FeatureKey = (typeof FEATURE_FLAG_KEYS)[number];

const DEFAULT_RUNTIME_SECTIONS: Record<string, UnknownRecord> = {
  support: {
    enabled: true,
    qq: settings.SUPPORT_QQ,
    qq_url: `https://wpa.qq.com/msgrd?v=3&uin=${settings.SUPPORT_QQ}&site=qq&menu=yes`,
    working_hours: '09:00-24:00',
    backup_contact: '',
    feedback_enabled: true,
  },
  links: {
    website_url: settings.WEBSITE_URL,
    invite_base_url: settings.INVITE_BASE_URL,
    windows_full_installer_url: cdnUrl('updates/Zovo-Setup-x64.exe'),
    chsi_url: settings.CHSI_URL,
  },
  maintenance: {
    enabled: false,
    title: '系统维护中',
    message: '服务正在维护，请稍后再试。',
    allow_login: true,
    disabled_features: [],
  },
  anti_fraud: {
    enabled: true,
    version: 'fallback',
    banner_text: '聊天时谨防网络诈骗，点击查看防骗指南',
    title: '防诈骗指南',
    content: [
      '不要向陌生人泄露验证码、密码、身份证或银行卡信息。',
      '不要脱离平台进行私下转账，谨防低价代充、账号交易和虚假兼职。',
      '遇到可疑情况请保留聊天记录并通过帮助与反馈提交举报。',
    ],
  },
  client_notice: { enabled: false, version: '', title: '', content: '', level: 'info', dismissible: true },
  navigation: { items: [] },
  server_levels: { boost_presets: [50, 100, 300, 500], rules: [] },
  report_reasons: { items: [] },
};

const STORED_CONFIG = 'zovo:client-runtime-config';

/** These two requests bypass the client: they need no sign-in, and must not end a session. */
export async function getClientBootstrap(): Promise<ClientBootstrapConfig> {
  const response = await fetchInTime(`${settings.SERVICE_BASE_URL}/api/client/bootstrap`, {
    headers: { Accept: 'application/json' },
  });
  if (response.status === 304) throw new Error('客户端配置未变化');
  if (!response.ok) throw new Error('获取客户端运行时配置失败');
  const config = configOf((await response.json())?.data);
  if (!config) throw new Error('客户端运行时配置格式无效');
  return config;
}

const configOf = (value: unknown): ClientBootstrapConfig | undefined => {
  const config = readRecord(value);
  return readRecord(config?.sections) && (config as unknown as ClientBootstrapConfig);
};

async function getFeatureFlags(clientVersion = ''): Promise<FeatureFlag[]> {
  const token = getToken();
  const version = clientVersion && `?client_version=${encodeURIComponent(clientVersion)}`;
  const response = await fetchInTime(`${settings.SERVICE_BASE_URL}/api/features${version}`, {
    headers: token ? { Authorization: `Bearer ${token}` } : {},
  });
  if (!response.ok) throw new Error('获取功能开关失败');
  const flags = (await response.json())?.data?.flags;
  return Array.isArray(flags) ? flags.filter((flag) => readRecord(flag)) : [];
}

/** Falls back to the last stored configuration when the service is unreachable. */
async function fetchConfig(): Promise<ClientBootstrapConfig> {
  try {
    const config = await getClientBootstrap();
    writeStored(STORED_CONFIG, config);
    return config;
  } catch (error) {
    const last = configOf(readStored(STORED_CONFIG));
    if (last) return last;
    throw error;
  }
}

async function fetchFlags(): Promise<FeatureFlag[]> {
  const state = await desktop.updater?.getState().catch(() => null);
  return getFeatureFlags(state && 'info' in state ? state.info.currentVersion : '');
}

const CLIENT_BOOTSTRAP_QUERY_KEY = ['client-bootstrap'];
const CLIENT_FEATURE_FLAGS_QUERY_KEY = ['feature-flags'];

const everyFiveMinutes = {
  staleTime: 300_000,
  refetchInterval: 300_000,
  refetchIntervalInBackground: true,
  retry: 1,
  // No error toast: the defaults apply instead.
  meta: { silent: true },
  // Also runs offline, where it returns the stored copy.
  networkMode: 'always',
} as const;

/** The page root fetches both before the first screen: `prefetchQuery({ ...clientBootstrapQuery, retry: false })`. */
export const clientBootstrapQuery = { queryKey: CLIENT_BOOTSTRAP_QUERY_KEY, queryFn: fetchConfig, ...everyFiveMinutes };
export const featureFlagsQuery = { queryKey: CLIENT_FEATURE_FLAGS_QUERY_KEY, queryFn: fetchFlags, ...everyFiveMinutes };

/** Each default section with the service's fields written over it, then the service's further sections. */
function mergeSections(sections: UnknownRecord = {}): Record<string, UnknownRecord> {
  const merged = { ...DEFAULT_RUNTIME_SECTIONS };
  for (const [name, given] of Object.entries(sections)) {
    const section = readRecord(given);
    if (section) merged[name] = { ...merged[name], ...section };
  }
  return merged;
}

export interface ClientOperationsConfig {
  revision: string;
  sections: Record<string, UnknownRecord>;
  flags: FeatureFlag[];
  isEnabled(key: FeatureKey, fallback?: boolean): boolean;
  section(name: string): UnknownRecord;
}

/** Reads the service's configuration: `const { isEnabled, section } = useClientOperationsConfig();` */
export function useClientOperationsConfig(): ClientOperationsConfig {
  const { data: config } = useQuery(clientBootstrapQuery);
  const { data: flags } = useQuery(featureFlagsQuery);
  return useMemo(() => operationsConfig(config, flags), [config, flags]);
}

export function operationsConfig(config?: ClientBootstrapConfig, flags: FeatureFlag[] = []): ClientOperationsConfig {
  const sections = mergeSections(config?.sections);
  return {
    revision: config?.revision || 'fallback',
    sections,
    flags,
    isEnabled: (key, fallback = true) => Boolean(flags.find((flag) => flag.key === key)?.enabled ?? fallback),
    section: (name) => sections[name] ?? {},
  };
}

/** Configured values are entered by hand: these readers return the fallback for invalid ones. */
export const getRuntimeText = (value: unknown, fallback: string) => (isText(value) ? value : fallback);

export function getRuntimeStringList(value: unknown, fallback: string[]): string[] {
  const texts = Array.isArray(value) ? value.filter(isText) : [];
  return texts.length > 0 ? texts : fallback;
}

/** Whether an entry of the navigation shows; it does unless the service hides it. */
export function isRuntimeNavigationVisible({ items }: UnknownRecord, key: FeatureKey): boolean {
  return !Array.isArray(items) || items.find((item) => item?.key === key)?.visible !== false;
}
