import { useEffect, useRef, useState } from 'react';
import { differences } from '../../../kit/differences.ts';
import type { CommunityPost } from '../post.ts';
import { type CommunityPostDraft, DEFAULT_COMMUNITY_POST_DRAFT, draftOf, hasText, hasUnsavedText } from './draft.ts';

/** What closed editors held unsaved, the newest first, by guild and post, for as long as the window lives. */
const unsavedDrafts = new Map<string, CommunityPostDraft[]>();
const unsavedOf = (key: string) => unsavedDrafts.get(key) ?? [];

/** Whether the form holds text that wasn't saved, also as the other post type. */
function isWorthKeeping(draft: CommunityPostDraft, saved: CommunityPostDraft): boolean {
  const { other: _, ...fields } = draft;
  return Object.keys(differences(fields, saved)).length > 0 ? hasText(draft) : hasUnsavedText(draft);
}

/** The editor's form. Closing the editor, even by accident or during a save that then fails, loses no text. */
export function useDraft(guildId: string, edited?: CommunityPost) {
  const keyOf = (postId = '') => `${guildId}:${postId}`;
  const key = keyOf(edited?.id);
  const [draft, setDraft] = useState(() => (edited ? draftOf(edited) : DEFAULT_COMMUNITY_POST_DRAFT));
  /** The draft as it is now, for a save that took or waited a while. */
  const latest = useRef(draft);
  const saved = useRef({ key, draft });
  /** The draft that the form was opened with, or that was restored last. */
  const [untouched, setUntouched] = useState(draft);

  useEffect(
    () => () => {
      const { key, draft } = saved.current;
      if (isWorthKeeping(latest.current, draft)) unsavedDrafts.set(key, [latest.current, ...unsavedOf(key)]);
    },
    [],
  );

  const change = (next: CommunityPostDraft) => {
    latest.current = next;
    setDraft(next);
  };
  return {
    draft,
    latest,
    onChange: (fields: Partial<CommunityPostDraft>) => change({ ...latest.current, ...fields }),
    setSaved(sent: CommunityPostDraft, postId: string) {
      const { key } = saved.current;
      // An editor that was closed during the save has kept the draft as unsaved.
      const others = unsavedOf(key).filter((one) => one !== sent);
      if (!hasUnsavedText(sent)) unsavedDrafts.set(key, others);
      saved.current = { key: keyOf(postId), draft: sent };
    },
    /** The text that this post's last editor was closed with. Offered until the form is changed. */
    unsaved: draft === untouched ? unsavedOf(key)[0] : undefined,
    /** Called again, it restores the next older text, and after the oldest the newest. */
    restore() {
      const [next, ...others] = unsavedOf(key);
      if (!next) return;
      unsavedDrafts.set(key, isWorthKeeping(draft, saved.current.draft) ? [...others, draft] : others);
      change(next);
      setUntouched(next);
    },
  };
}
