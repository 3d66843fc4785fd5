/** The editor's form state, and its conversion to posts. */
import { htmlPlainText, sanitizeHtml } from '../../../kit/html/sanitize-html.ts';
import type { CurrentUser } from '../../../service/session/current-user.ts';
import {
  COMMUNITY_POST_STATUS,
  type CommunityPost,
  communityPostDestination,
  normalizeCommunityLink,
} from '../post.ts';
import { parsePostTime } from '../post-time.ts';

export type CommunityPostDraft = Pick<
  CommunityPost,
  'type' | 'destination' | 'title' | 'content' | 'linkOpenMode' | 'pinned' | 'publishAt' | 'endAt'
> & {
  /** What the form held as the other post type, kept for switching back. */
  other?: Pick<CommunityPost, 'destination' | 'content'>;
};

export const DEFAULT_COMMUNITY_POST_DRAFT: CommunityPostDraft = {
  type: 'text',
  destination: 'announcement',
  title: '',
  content: '',
  linkOpenMode: 'client',
  pinned: false,
  publishAt: '',
  endAt: '',
};

export function draftOf(post: CommunityPost): CommunityPostDraft {
  const { type, title, content, linkOpenMode, pinned, publishAt, endAt } = post;
  return { type, destination: communityPostDestination(post), title, content, linkOpenMode, pinned, publishAt, endAt };
}

/** Switches the form to the other post type. */
export const withOtherType = ({
  type,
  destination,
  content,
  other,
  ...draft
}: CommunityPostDraft): CommunityPostDraft => ({
  ...draft,
  ...(type === 'text' ? { type: 'web', destination: 'activity' } : { type: 'text', destination: 'announcement' }),
  content: other?.content ?? '',
  other: { destination, content },
});

/** Adds markup to the article, also while the form shows the other post type. */
export function withAddition(draft: CommunityPostDraft, markup: string): CommunityPostDraft {
  const { type, content, other } = draft;
  if (type === 'text') return { ...draft, content: content + markup };
  return { ...draft, other: other && { ...other, content: other.content + markup } };
}

const isEmpty = (html: string) => !htmlPlainText(html).trim() && !html.includes('<img');

/** What saving the draft keeps: if the form is empty, the text written before its type was switched. */
export const withWrittenContent = (draft: CommunityPostDraft): CommunityPostDraft =>
  draft.other && isEmpty(draft.content) && !isEmpty(draft.other.content)
    ? { ...withOtherType(draft), destination: draft.other.destination }
    : draft;

export const hasText = ({ title, content, other }: CommunityPostDraft): boolean =>
  Boolean(title.trim()) || ![content, other?.content ?? ''].every(isEmpty);

/** Whether saving the draft leaves out the text of its other type. */
export function hasUnsavedText(draft: CommunityPostDraft): boolean {
  const { other } = withWrittenContent(draft);
  return other !== undefined && !isEmpty(other.content);
}

/** The validation error that prevents publishing, if any. */
export function publishProblem({ type, title, content, publishAt, endAt }: CommunityPostDraft): string | undefined {
  if (type === 'web') {
    if (!title.trim()) return '请输入活动标题';
    if (!content.trim()) return '请输入活动链接';
    if (!normalizeCommunityLink(content.trim())) return '请输入有效的 http 或 https 链接';
  } else {
    if (!title.trim()) return '请输入标题';
    if (!htmlPlainText(content).trim()) return '请输入内容';
  }
  if (parsePostTime(endAt) <= parsePostTime(publishAt)) return '结束时间必须晚于发布时间';
}

/** An article that wasn't changed stays as it is, with whatever another client wrote into it. */
function contentOf({ type, content }: CommunityPostDraft, edited?: CommunityPost): string {
  if (type === 'web') return content.trim();
  return content === edited?.content ? content : sanitizeHtml(content);
}

/** Converts the form to a draft post, without validation. A new post has no id. */
export const toDraftPost = (
  { other: _, ...draft }: CommunityPostDraft,
  edited?: CommunityPost,
  user?: CurrentUser,
): CommunityPost => ({
  ...draft,
  id: edited?.id ?? '',
  content: contentOf(draft, edited),
  status: COMMUNITY_POST_STATUS.draft,
  authorId: edited?.authorId ?? user?.id,
  authorName: edited?.authorName || user?.nickname || '社区管理员',
  authorAvatar: edited?.authorAvatar ?? user?.avatar ?? '',
  createdAt: edited?.createdAt ?? new Date().toISOString(),
  likeCount: edited?.likeCount ?? 0,
});

export const toPublishedPost = (post: CommunityPost): CommunityPost => ({
  ...post,
  title: post.title.trim(),
  content: (post.type === 'web' && normalizeCommunityLink(post.content)) || post.content,
  status: COMMUNITY_POST_STATUS.published,
});

export const toPreviewPost = (post: CommunityPost): CommunityPost => ({
  ...post,
  id: `preview-${Date.now()}`,
  title: post.title.trim() || '未命名内容',
  content: post.content || '<p>暂无正文内容</p>',
  status: 0,
  likeCount: 0,
});
