/*
 * Renders the chat input as a plain textarea and swaps in the rich editor once its module has been
 * fetched. The loaded component sits in a module-wide store, so one load serves the other inputs
 * too. ChatEditor's refs bridge the swap: the textarea leaves its focus and caret in `before` as
 * it unmounts, and calls made through the handle wait in a queue until onOpen delivers an editor.
 */
import {
  type ComponentType,
  type Ref,
  type RefObject,
  useEffect,
  useImperativeHandle,
  useLayoutEffect,
  useRef,
  useState,
} from 'react';
import { singleFlight } from '../../kit/flow.ts';
import { useStable } from '../../kit/hooks/use-stable.ts';
import { createStore, useStore } from '../../kit/store.ts';
import type { Editor } from './editor.ts';
import type { Before, RichEditorProps } from './rich-editor.tsx';

/**
 * ChatEditor fills in onOpen and `before` itself, so callers can't pass them.
 */
interface ChatEditorProps extends Omit<RichEditorProps, 'onOpen' | 'before'> {
  ref: Ref<ChatEditorHandle>;
  deferEditor?: boolean;
}

export type ChatEditorHandle = Pick<Editor, 'insertText' | 'insertImage' | 'uploadImage' | 'focus' | 'send'>;

const richEditor = createStore<ComponentType<RichEditorProps> | undefined>(undefined);
export const loadEditor = singleFlight(async () => {
  const { RichEditor } = await import('./rich-editor.tsx');
  // The component is itself a function, so it is wrapped in another one, whose result is what the
  // store keeps.
  richEditor.set(() => RichEditor);
});

/**
 * The message input. A plain field is shown until the rich editor has loaded, which starts on hover or focus; the text
 * typed meanwhile is carried over with its caret.
 */
export function ChatEditor({ ref, deferEditor = false, ...props }: ChatEditorProps) {
  const Rich = useStore(richEditor);
  const [composing, setComposing] = useState(false);
  const [focused, setFocused] = useState(false);
  // Keeps this value if the rich editor is there from the first render, since no textarea then
  // unmounts to fill it.
  const before = useRef<Before>({ focused: false });
  const field = useRef<HTMLTextAreaElement>(null);
  const editor = useRef<Editor>(undefined);
  const waiting = useRef<((editor: Editor) => void)[]>([]);

  // Typed text counts as well, so the first character starts the load even while deferEditor is
  // true.
  useEffect(() => {
    // A draft may contain formatting that the plain field can't show.
    if (props.value) void loadEditor();
  }, [props.value]);

  // `focused` never returns to false, so when deferEditor ends later the load still starts. It
  // waits for an idle moment, but for 500 ms at most.
  useEffect(() => {
    if (!focused || deferEditor) return;
    const idle = requestIdleCallback(() => loadEditor(), { timeout: 500 });
    return () => cancelIdleCallback(idle);
  }, [focused, deferEditor]);

  // biome-ignore lint/correctness/useExhaustiveDependencies: queued actions are dropped with their conversation.
  useEffect(() => () => void waiting.current.splice(0), [props.conversationId]);

  // Acts at once on an open editor; otherwise the action is queued and the load begins. The queue
  // keeps the order of calls, so an insertText followed by send still sends the inserted text.
  const ask = useStable((use: (editor: Editor) => void) => {
    if (editor.current) return use(editor.current);
    waiting.current.push(use);
    void loadEditor();
  });
  useImperativeHandle(
    ref,
    () => ({
      insertText: (text) => ask((open) => open.insertText(text)),
      insertImage: (address, name) => ask((open) => open.insertImage(address, name)),
      uploadImage: (file) => ask((open) => open.uploadImage(file)),
      send: () => ask((open) => open.send()),
      // Not queued, because the plain field can take the focus as well.
      focus: () => (editor.current ?? field.current)?.focus(),
    }),
    [ask],
  );
  // Only the editor can escape Markdown, so a text with punctuation waits for it.
  const sendPlain = () => (/[!-/:-@[-`{-~]/.test(props.value) ? ask((open) => open.send()) : props.onSend());

  // Removing the textarea in the middle of an IME composition would break off the input, so the
  // swap waits until the composition ends.
  if (Rich && !composing) {
    return (
      <Rich
        {...props}
        before={before}
        onOpen={(opened) => {
          // Without an opened editor this clears the ref, and later calls queue again instead of
          // reaching a closed one.
          editor.current = opened;
          // Deferred: the parent, which receives every change, is still rendering.
          queueMicrotask(() => {
            // splice(0) empties the queue before the first action runs, so none can run twice.
            if (opened) for (const use of waiting.current.splice(0)) use(opened);
          });
        }}
      />
    );
  }
  return (
    <PlainField
      {...props}
      onSend={sendPlain}
      ref={field}
      before={before}
      onComposing={setComposing}
      onFocus={() => setFocused(true)}
    />
  );
}

interface PlainFieldProps extends Pick<ChatEditorProps, 'value' | 'onChange' | 'onSend' | 'placeholder' | 'compact'> {
  ref: RefObject<HTMLTextAreaElement | null>;
  before: RefObject<Before>;
  onComposing: (composing: boolean) => void;
  onFocus: () => void;
}

function PlainField({
  value,
  onChange,
  onSend,
  placeholder,
  compact,
  ref,
  before,
  onComposing,
  onFocus,
}: PlainFieldProps) {
  // Tells text typed here, whose characters are literal, from a draft passed in, which is
  // Markdown. Without a selection in `before.typed`, the text is not taken for typed.
  const typed = useRef(false);
  // A layout effect's cleanup runs before React takes the textarea out of the page, while its
  // focus and selection can still be read. The cleanup of a plain useEffect could come too late.
  useLayoutEffect(
    () => () => {
      const field = ref.current as HTMLTextAreaElement;
      before.current = {
        focused: field === document.activeElement,
        typed: typed.current ? { from: field.selectionStart, to: field.selectionEnd } : undefined,
      };
    },
    [ref, before],
  );
  return (
    <textarea
      ref={ref}
      rows={1}
      aria-label={placeholder}
      placeholder={placeholder}
      value={value}
      onChange={(event) => {
        typed.current = true;
        onChange(event.target.value);
      }}
      onFocus={onFocus}
      onCompositionStart={() => onComposing(true)}
      onCompositionEnd={() => onComposing(false)}
      onKeyDown={(event) => {
        // Shift+Enter keeps its line break, and the Enter that confirms an IME candidate must not
        // send a half-written message.
        if (!compact || event.key !== 'Enter' || event.shiftKey || event.nativeEvent.isComposing) return;
        event.preventDefault();
        onSend();
      }}
      className={`min-w-0 grow resize-none outline-none ${compact ? 'field-sizing-content max-h-34.5 py-[16.5px]' : 'w-full px-4 py-3'}`}
    />
  );
}
