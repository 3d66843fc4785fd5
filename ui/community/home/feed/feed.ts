/*
 * Selects the posts that a tab shows and shortens an article to plain text.
 */
import { COMMUNITY_POST_DESTINATIONS, type CommunityPost, communityPostDestination } from '../post.ts';

export const COMMUNITY_HOME_TABS = [{ value: 'latest', label: '最新' }, ...COMMUNITY_POST_DESTINATIONS] as const;

export type HomeTab = (typeof COMMUNITY_HOME_TABS)[number]['value'];

export const postsOfTab = (posts: readonly CommunityPost[], tab: HomeTab): CommunityPost[] =>
  posts.filter((post) => tab === 'latest' || communityPostDestination(post) === tab);

/** The beginning of an article as plain text. */
export function postExcerpt(html: string): string {
  // Tags become spaces, or the words of adjacent blocks would run together.
  const text = html
    .replace(/<[^<>]*>|&nbsp;/g, ' ')
    .replace(/\s+/g, ' ')
    .trim()
    .slice(0, 400);
  // Only entities need the parser. Escaping a leftover `<` first keeps it as text instead of
  // opening a tag.
  if (!text.includes('&')) return text;
  return new DOMParser().parseFromString(text.replaceAll('<', '&lt;'), 'text/html').body.textContent;
}
