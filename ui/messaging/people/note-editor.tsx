// Edits a private note, in a profile or in a menu.
import { useEffect, useRef, useState } from 'react';
import { useBusy } from '../../kit/controls/behaviour/busy.ts';
import { useLimitedInput } from '../../kit/controls/behaviour/limited-input.ts';
import { Field } from '../../kit/controls/field.tsx';
import { useFormError } from '../../service/window/use-late-failure.ts';
import {
  countFriendNoteCharacters,
  FRIEND_NOTE_MAX_LENGTH,
  getFriendNoteValidationError,
  limitFriendNoteCharacters,
} from './friend-note.ts';

/**
 * The state lives in the hook and not in `NoteField`, so each place can arrange the field and its
 * buttons in its own way.
 */
export interface NoteEditor {
  editing: boolean;
  /** The saved note, or the draft once the user types. */
  text: string;
  saving: boolean;
  error?: string;
  open: () => void;
  change: (text: string) => void;
  cancel: () => void;
  save: () => void;
}

/** `const editor = useNoteEditor(note, (text) => updateFriendNote(userId, text));` `keep` must log its own failures. */
export function useNoteEditor(note: string, keep: (text: string) => unknown): NoteEditor {
  const [editing, setEditing] = useState(false);
  // Undefined means untouched, so the text follows a `note` that arrives late. An empty string is
  // a draft too, one that clears the note.
  const [typed, setTyped] = useState<string>();
  const { error, setError, fail } = useFormError();
  const text = typed ?? note;

  // Opening and closing both drop the draft and the error, so each edit starts from the saved
  // note.
  const show = (open: boolean) => {
    setEditing(open);
    setTyped(undefined);
    setError(undefined);
  };
  const [save, saving] = useBusy(async () => {
    const wanted = text.trim();
    const refusal = getFriendNoteValidationError(wanted);
    // Set even without a refusal, which removes the error of an earlier attempt.
    setError(refusal);
    if (refusal) return;
    try {
      // `keep` may return a promise or a plain value. The editor closes only after it succeeds; a
      // rejection leaves the draft in the field.
      await keep(wanted);
      show(false);
    } catch {
      fail('备注保存失败，请稍后重试');
    }
  });
  const change = (next: string) => {
    setTyped(next);
    setError(undefined);
  };
  return { editing, text, saving, error, open: () => show(true), change, cancel: () => show(false), save };
}

/** Enter saves, Escape cancels. */
export function NoteField({ editor, className }: { editor: NoteEditor; className?: string }) {
  const { text, saving, error, change, cancel, save } = editor;
  const input = useRef<HTMLInputElement>(null);
  const limited = useLimitedInput(limitFriendNoteCharacters, change);
  // Focuses the field when it appears and again after a failed save, because a disabled input
  // can't keep the focus.
  useEffect(() => {
    if (!saving) input.current?.focus();
  }, [saving]);
  return (
    <Field
      ref={input}
      aria-label="私人备注"
      placeholder="输入备注"
      value={text}
      disabled={saving}
      error={error}
      className={className}
      {...limited}
      onKeyDown={(event) => {
        // During input method composition, Enter and Escape belong to the candidate list; handling
        // them here would save or discard a half-typed note.
        if (event.nativeEvent.isComposing || (event.key !== 'Enter' && event.key !== 'Escape')) return;
        event.preventDefault();
        if (event.key === 'Enter') save();
        else cancel();
      }}
      end={
        <span className="text-hint text-faint tabular-nums">
          {countFriendNoteCharacters(text)}/{FRIEND_NOTE_MAX_LENGTH}
        </span>
      }
    />
  );
}
