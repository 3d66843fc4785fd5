/** An entry of the university directory, and how the directory is ordered and searched. */
import { asNumber, readRecord, textOf, trimmedText, type UnknownRecord } from '../../kit/record.ts';
import { cdnUrl } from '../../service/pictures/cdn-url.ts';

export interface University {
  id: string;
  name: string;
  province: string;
  city: string;
  /** Image URLs; built-in pictures if the university has none. */
  cover: string;
  logo: string;
  online: number;
  members: number;
  description: string;
  /** Missing while its community isn't open. */
  guildId?: string;
}

interface UniversityDirectorySection {
  id: 'search' | 'popular';
  title: string;
  items: readonly University[];
}

const PLACEHOLDER_UNIVERSITY_DESCRIPTIONS = ['', '暂无简介', '暂无介绍', '高校游戏社区暂无简介', '测试测试'];

/** The service has four names for this field. */
export function resolveUniversityGuildId(given: unknown): string | undefined {
  const record = readRecord(given);
  return ['guildId', 'guild_id', 'serverId', 'server_id'].map((key) => textOf(record?.[key]).trim()).find(Boolean);
}

export function readUniversity(item: UnknownRecord): University {
  const name = trimmedText(item.name) || '该高校';
  const description = trimmedText(item.description);
  return {
    id: textOf(item.id),
    name,
    province: trimmedText(item.province),
    city: trimmedText(item.city),
    cover: cdnUrl(trimmedText(item.cover)) || '/images/university/default-campus.webp',
    logo: cdnUrl(trimmedText(item.logo)) || '/images/university/default-logo.webp',
    online: asNumber(item.online) ?? 0,
    members: asNumber(item.members) ?? 0,
    description: PLACEHOLDER_UNIVERSITY_DESCRIPTIONS.includes(description)
      ? `${name}专属开黑阵地，期待第一位校友回家。`
      : description,
    guildId: resolveUniversityGuildId(item),
  };
}

export const isOpen = (university: University): boolean => university.guildId !== undefined;

export const sortUniversities = (universities: readonly University[]): University[] =>
  universities.toSorted((a, b) => Number(isOpen(b)) - Number(isOpen(a)) || b.online - a.online);

function filterUniversities(universities: readonly University[], query: string): University[] {
  // Chinese has no case rules, and `toLowerCase` is faster than the locale-aware conversion.
  const wanted = query.trim().toLowerCase();
  return universities.filter(({ name }) => name.toLowerCase().includes(wanted));
}

/** Universities without a community are listed only for a search. */
export function directorySection(
  universities: readonly University[],
  search: string,
  verified: boolean,
): UniversityDirectorySection {
  if (search.trim()) return { id: 'search', title: '搜索结果', items: filterUniversities(universities, search) };
  return { id: 'popular', title: verified ? '全部高校' : '热门高校', items: universities.filter(isOpen) };
}

export function recruitingStatus(online: number): string {
  if (online <= 0) return '等待破冰';
  if (online === 1) return '首位校友招募中';
  return online <= 5 ? '校友集结中' : `${online} 人在线`;
}
