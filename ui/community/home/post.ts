/** A post of the community home: its record, where it is listed, and when it is visible. */
import { asNumber, textOf } from '../../kit/record.ts';
import type { GuildPost, GuildPostBody } from '../../service/guild/guild-posts.ts';
import { parsePostTime } from './post-time.ts';

export const COMMUNITY_POST_STATUS = { published: 1, offline: 2, draft: 3 } as const;

export const COMMUNITY_POST_DESTINATIONS = [
  { value: 'activity', label: '活动', description: '展示在活动菜单' },
  { value: 'announcement', label: '公告', description: '展示在公告菜单' },
  { value: 'guide', label: '攻略', description: '展示在攻略菜单' },
] as const;

export interface CommunityPost {
  id: string;
  /** The content of a "text" post is HTML, that of a "web" post the address of a page. */
  type: 'text' | 'web';
  /** May be empty: read it with `communityPostDestination`. */
  destination: string;
  title: string;
  content: string;
  linkOpenMode: 'client' | 'browser';
  pinned: boolean;
  /** Empty means immediately. */
  publishAt: string;
  /** Empty means never. */
  endAt: string;
  /** 0 for a preview. */
  status: number;
  authorId?: number;
  authorName: string;
  authorAvatar: string;
  createdAt: string;
  likeCount: number;
}

export const toCommunityPost = (post: GuildPost): CommunityPost => ({
  id: textOf(post.id),
  type: post.type === 'web' ? 'web' : 'text',
  destination: textOf(post.destination),
  title: textOf(post.title),
  content: textOf(post.content),
  linkOpenMode: post.link_open_mode === 'client' ? 'client' : 'browser',
  pinned: Boolean(post.pinned),
  publishAt: textOf(post.publish_at),
  endAt: textOf(post.end_at),
  status: asNumber(post.status) ?? 0,
  authorId: post.author_id,
  authorName: textOf(post.author_name),
  authorAvatar: textOf(post.author_avatar),
  createdAt: textOf(post.created_at),
  likeCount: asNumber(post.like_count) ?? 0,
});

const instantOf = (text: string) => new Date(parsePostTime(text)).toISOString();

/** Throws for an invalid time. */
export const toGuildPostBody = (post: CommunityPost): GuildPostBody => ({
  type: post.type,
  destination: communityPostDestination(post),
  title: post.title,
  content: post.content,
  link_open_mode: post.linkOpenMode,
  pinned: post.pinned,
  ...(post.status !== 0 && { status: post.status }),
  ...(post.publishAt && { publish_at: instantOf(post.publishAt) }),
  ...(post.endAt && { end_at: instantOf(post.endAt) }),
});

export const communityPostDestination = ({ destination, type }: CommunityPost): string =>
  destination || (type === 'web' ? 'activity' : 'guide');

export const communityPostDestinationLabel = (post: CommunityPost): string =>
  COMMUNITY_POST_DESTINATIONS.find(({ value }) => value === communityPostDestination(post))?.label ?? '攻略';

/** A missing or invalid time sets no limit. */
export function communityPostStatusLabel({ status, publishAt, endAt }: CommunityPost, now = Date.now()) {
  if (status === COMMUNITY_POST_STATUS.draft) return '草稿';
  if (status === COMMUNITY_POST_STATUS.offline) return '已下架';
  if (parsePostTime(publishAt) > now) return '待发布';
  return parsePostTime(endAt) <= now ? '已过期' : '发布中';
}

export const isCommunityPostVisible = (post: CommunityPost, now = Date.now()): boolean =>
  communityPostStatusLabel(post, now) === '发布中';

/** Pinned posts first, then the newest. */
export const compareCommunityPosts = (a: CommunityPost, b: CommunityPost): number =>
  Number(b.pinned) - Number(a.pinned) || parsePostTime(b.createdAt) - parsePostTime(a.createdAt) || 0;

/** Normalises a link, typed with or without its scheme, to an http or https URL. */
export function normalizeCommunityLink(text: string): string | undefined {
  const url = URL.parse(/^[a-z][a-z\d+.-]*:\/\//i.test(text) ? text : `https://${text}`);
  return url && ['http:', 'https:'].includes(url.protocol) ? url.href : undefined;
}
