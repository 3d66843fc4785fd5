import { useEffect, useRef, useState } from 'react';
import { differences } from '../../../kit/differences.ts';
import type { CommunityPost } from '../post.ts';
import { type CommunityPostDraft, DEFAULT_COMMUNITY_POST_DRAFT, draftOf, hasText, hasUnsavedText } from './draft.ts';

/** What closed editors held unsaved, the newest first, by guild and post, for as long as the window lives. */
const unsavedDrafts = new Map<string, CommunityPostDraft[]>();
const unsavedOf = (key: string) => unsavedDrafts.get(key) ?? [];

function isWorthKeeping(draft: CommunityPostDraft, saved: CommunityPostDraft): boolean {
  const { other: _, ...fields } = draft;
  return Object.keys(differences(fields, saved)).length > 0 ? hasText(draft) : hasUnsavedText(draft);
}

/** The editor's form. Closing the editor, even by accident or during a save that then fails, loses no text. */
export function useDraft(guildId: string, edited?: CommunityPost) {
  const keyOf = (postId = '') => `${guildId}:${postId}`;
  const [initial] = useState(() => (edited ? draftOf(edited) : DEFAULT_COMMUNITY_POST_DRAFT));
  const [draft, setDraft] = useState(initial);
  /** The draft as it is now, for a save that took or waited a while. */
  const latest = useRef(draft);
  const saved = useRef({ key: keyOf(edited?.id), draft });
  const [restored, setRestored] = useState<{ draft?: CommunityPostDraft; times: number }>({ times: 0 });

  useEffect(
    () => () => {
      const { key, draft } = saved.current;
      const now = latest.current;
      if (isWorthKeeping(now, draft)) unsavedDrafts.set(key, [now, ...unsavedOf(key)]);
    },
    [],
  );

  const change = (next: CommunityPostDraft) => {
    latest.current = next;
    setDraft(next);
  };
  const key = keyOf(edited?.id);
  return {
    draft,
    latest,
    onChange: (fields: Partial<CommunityPostDraft>) => change({ ...latest.current, ...fields }),
    setSaved(sent: CommunityPostDraft, postId: string) {
      // The editor may have been closed during the save.
      const { key } = saved.current;
      if (!hasUnsavedText(sent))
        unsavedDrafts.set(
          key,
          unsavedOf(key).filter((one) => one !== sent),
        );
      saved.current = { key: keyOf(postId), draft: sent };
    },
    /** The text that this post's last editor was closed with. Offered until the form is changed. */
    unsaved: draft === initial || draft === restored.draft ? unsavedOf(key)[0] : undefined,
    /** Called again, it restores the next older text, and after the oldest the newest. */
    restore() {
      const [next, ...others] = unsavedOf(key);
      if (!next) return;
      unsavedDrafts.set(key, draft === restored.draft ? [...others, draft] : others);
      change(next);
      setRestored({ draft: next, times: restored.times + 1 });
    },
    /** For the fields that read the text only once. */
    formKey: String(restored.times),
  };
}
