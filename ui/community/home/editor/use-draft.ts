import { useEffect, useRef, useState } from 'react';
import type { CommunityPost } from '../post.ts';
import { type CommunityPostDraft, DEFAULT_COMMUNITY_POST_DRAFT, draftOf, hasText, hasUnsavedText } from './draft.ts';

/** What closed editors held unsaved, by guild and post, for as long as the window lives. */
const unsavedDrafts = new Map<string, CommunityPostDraft>();

/** The editor's form. Closing the editor, even by accident or during a save that then fails, loses no text. */
export function useDraft(guildId: string, edited?: CommunityPost) {
  const keyOf = (postId = '') => `${guildId}:${postId}`;
  const [initial] = useState(() => (edited ? draftOf(edited) : DEFAULT_COMMUNITY_POST_DRAFT));
  const [draft, setDraft] = useState(initial);
  /** The draft as it is now, for a save that took or waited a while. */
  const latest = useRef(draft);
  const saved = useRef({ key: keyOf(edited?.id), draft });
  const [restored, setRestored] = useState(false);

  useEffect(
    () => () => {
      const { key, draft } = saved.current;
      const now = latest.current;
      if (now === draft ? hasUnsavedText(now) : hasText(now)) unsavedDrafts.set(key, now);
    },
    [],
  );

  const onChange = (fields: Partial<CommunityPostDraft>) => {
    latest.current = { ...latest.current, ...fields };
    setDraft(latest.current);
  };
  const key = keyOf(edited?.id);
  return {
    draft,
    latest,
    onChange,
    setSaved(sent: CommunityPostDraft, postId: string) {
      // The editor may have been closed during the save.
      const { key } = saved.current;
      if (unsavedDrafts.get(key) === sent && !hasUnsavedText(sent)) unsavedDrafts.delete(key);
      saved.current = { key: keyOf(postId), draft: sent };
    },
    /** The text that this post's last editor was closed with. Offered until the form is changed. */
    unsaved: draft === initial ? unsavedDrafts.get(key) : undefined,
    restore() {
      onChange(unsavedDrafts.get(key) ?? {});
      unsavedDrafts.delete(key);
      setRestored(true);
    },
    /** For the fields that read the text only once. */
    formKey: String(restored),
  };
}
