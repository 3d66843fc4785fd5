import { type RefObject, useLayoutEffect, useState } from 'react';
import { differences } from '../kit/differences.ts';
import { useKeptState } from '../kit/hooks/use-kept-state.ts';
import { toast } from '../service/window/toast-store.ts';
import { withToast } from '../service/window/with-toast.ts';

/** The props that connect a tab's form to the dialog's unsaved-changes bar. */
export interface SettingsTabProps {
  onDirtyChange: (dirty: boolean) => void;
  saveRef: RefObject<(() => void) | null>;
  resetRef: RefObject<(() => void) | null>;
}

interface TabFormRules<Form> {
  /** See `useKeptState`. */
  name: string;
  /** The stored values, as a flat record. */
  baseline: Form;
  /** Stores the form and brings `baseline` up to date. Throws when it fails; false means nothing was saved. */
  save: (form: Form, changes: Partial<Form>) => unknown;
  /** The fallback for an error without a message. */
  failureText?: string;
  onReset?: () => void;
}

/** A tab's form: the user's edits laid over the stored values, so that untouched fields stay up to date. */
export function useTabForm<Form extends object>(
  { onDirtyChange, saveRef, resetRef }: SettingsTabProps,
  { name, baseline, save, failureText, onReset }: TabFormRules<Form>,
) {
  const [edits, setEdits, keep] = useKeptState(name, (): Partial<Form> => ({}));
  const [saves, setSaves] = useState(0);

  const form: Form = { ...baseline, ...edits };
  const changes = differences(edits, baseline);
  const dirty = Object.keys(changes).length > 0;
  useLayoutEffect(() => onDirtyChange(dirty), [dirty, onDirtyChange]);

  useLayoutEffect(() => {
    resetRef.current = () => {
      setEdits({});
      onReset?.();
    };
    saveRef.current = async () => {
      setSaves((running) => running + 1);
      const isSaved = await withToast({ failed: failureText }, async () => {
        if ((await save(form, changes)) === false) return;
        // Edits made while the save was pending remain unsaved.
        setEdits((now) => differences(now, form));
        toast('success', '保存成功');
      });
      if (!isSaved) keep(changes);
      setSaves((running) => running - 1);
    };
  });

  const saving = saves > 0;
  const edit = (next: Partial<Form>) =>
    // During a save the baseline is about to change, so reverting to its old value is an edit too.
    setEdits((now) => (saving ? { ...now, ...next } : differences({ ...now, ...next }, baseline)));
  return { form, edit, saving };
}
