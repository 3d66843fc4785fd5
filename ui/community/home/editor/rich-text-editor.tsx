import { type DragEvent, type Ref, useEffect, useImperativeHandle, useLayoutEffect, useRef, useState } from 'react';
import { classes } from '../../../kit/classes.ts';
import { hideUntilLoaded } from '../../../kit/display/large-pictures.ts';
import { HTML_BOX } from '../../../kit/html/safe-html.tsx';
import { sanitizedContent } from '../../../kit/html/sanitize-html.ts';
import '../article.css';

/** How the editor shows the text. None of it is written into the post. */
export interface ViewSettings {
  fontSize: string;
  lineHeight: string;
  textAlign: 'left' | 'center' | 'right';
  color: string;
}

export const DEFAULT_VIEW: ViewSettings = { fontSize: '14px', lineHeight: '1.75', textAlign: 'left', color: '#d5d8dd' };

export interface CommunityEditorHandle {
  /** Runs an editing command on the selection that the text last had, wherever the focus has been since. */
  exec(command: string, value?: string): void;
}

interface CommunityRichTextEditorProps {
  ref: Ref<CommunityEditorHandle>;
  value: string;
  onChange: (html: string) => void;
  placeholder: string;
  view: ViewSettings;
}

/** List commands move the caret to the start of its line; this restores its position. */
function keepingCaret(surface: Element, run: () => void): void {
  const selection = getSelection();
  const offset = () => {
    const before = new Range();
    before.setStart(surface, 0);
    before.setEnd(selection?.focusNode ?? surface, selection?.focusOffset ?? 0);
    return before.toString().length;
  };
  const wanted = selection?.isCollapsed ? offset() : 0;
  run();
  for (let steps = wanted - offset(); steps > 0 && offset() < wanted; steps -= 1) {
    selection?.modify('move', 'forward', 'character');
  }
}

/** The link whose text the caret stands in, but not at its edge, where another link may follow. */
const linkAround = ({ anchorNode: text, anchorOffset: offset }: Selection) =>
  text instanceof Text && offset > 0 && offset < text.length ? text.parentElement?.closest('a') : undefined;

/** The browser takes quadratic time to insert lines as text. */
const MOST_TEXT_LINES = 100;

function linesMarkup(lines: readonly string[]): string {
  const box = document.createElement('div');
  for (const line of lines) {
    const block = document.createElement('div');
    block.append(line.replace(/^ | (?= )/g, '\u00a0') || document.createElement('br'));
    box.append(block);
  }
  return box.innerHTML;
}

export function CommunityRichTextEditor({ ref, value, onChange, placeholder, view }: CommunityRichTextEditorProps) {
  const surface = useRef<HTMLDivElement>(null);
  const lastRange = useRef<Range>(undefined);
  const dragsOwnText = useRef(false);
  const [length, setLength] = useState(0);

  useLayoutEffect(() => {
    // Skip the editor's own changes: setting the HTML would reset the caret, undo history and IME composition.
    const element = surface.current;
    if (!element || element.innerHTML === value) return;
    element.replaceChildren(sanitizedContent(value));
    hideUntilLoaded(element.querySelectorAll('img'));
    setLength(element.textContent.length);
    lastRange.current = new Range();
    lastRange.current.setStart(element, element.childNodes.length);
  }, [value]);

  // Another field that takes the focus also takes the selection, so restore it when the focus returns. These are native
  // listeners: React fires no events while it unmounts a dialog, which is when the focus returns.
  useEffect(() => {
    const element = surface.current;
    const selection = getSelection();
    if (!element || !selection) return;
    const listening = new AbortController();
    const { signal } = listening;
    const remember = () => {
      const range = selection.rangeCount > 0 ? selection.getRangeAt(0) : undefined;
      if (range && element.contains(range.commonAncestorContainer)) lastRange.current = range.cloneRange();
    };
    const restore = () => {
      const range = lastRange.current;
      if (range)
        selection.setBaseAndExtent(range.startContainer, range.startOffset, range.endContainer, range.endOffset);
    };
    document.addEventListener('selectionchange', remember, { signal });
    element.addEventListener('blur', remember, { signal });
    element.addEventListener('focus', restore, { signal });
    return () => listening.abort();
  }, []);

  const report = () => {
    const element = surface.current;
    if (!element) return;
    // Deleting everything leaves a line break behind, which would hide the placeholder.
    if (element.innerHTML === '<br>') element.replaceChildren();
    setLength(element.textContent.length);
    onChange(element.innerHTML);
  };

  const exec = (command: string, argument?: string) => {
    surface.current?.focus({ preventScroll: true });
    const selection = getSelection();
    if (command === 'createLink' && selection?.isCollapsed) {
      // The command needs selected text. Within a link, that is the link's own, which gets the new address.
      const link = linkAround(selection);
      if (link) {
        selection.selectAllChildren(link);
        exec(command, argument);
        return selection.collapseToEnd();
      }
      // Elsewhere the address itself becomes the link's text.
      const added = Object.assign(document.createElement('a'), { href: argument, text: argument });
      return exec('insertHTML', added.outerHTML);
    }
    const run = () => document.execCommand(command, false, argument);
    if (surface.current && command.endsWith('List')) keepingCaret(surface.current, run);
    else run();
    report();
  };
  useImperativeHandle(ref, () => ({ exec }));

  const insertPlain = (data: DataTransfer) => {
    const text = data.getData('text/plain');
    const lines = text.split(/\r\n?|\n/);
    if (lines.length > MOST_TEXT_LINES) exec('insertHTML', linesMarkup(lines));
    else if (text) exec('insertText', text);
  };
  const drop = (event: DragEvent) => {
    const movesOwnText = dragsOwnText.current;
    // A node that the drop moves fires no `dragend`.
    dragsOwnText.current = false;
    if (movesOwnText) return;
    event.preventDefault();
    surface.current?.focus();
    const caret = document.caretPositionFromPoint(event.clientX, event.clientY);
    if (caret) getSelection()?.collapse(caret.offsetNode, caret.offset);
    insertPlain(event.dataTransfer);
  };

  return (
    <>
      {/* biome-ignore lint/a11y/useSemanticElements: a text area holds no formatting. */}
      <div
        ref={surface}
        contentEditable
        role="textbox"
        tabIndex={0}
        aria-multiline
        aria-label="正文"
        aria-placeholder={placeholder}
        spellCheck={false}
        onInput={report}
        onPaste={(event) => {
          event.preventDefault();
          insertPlain(event.clipboardData);
        }}
        onDragStart={() => {
          dragsOwnText.current = true;
        }}
        onDragEnd={() => {
          dragsOwnText.current = false;
        }}
        onDrop={drop}
        style={view}
        className={classes(
          HTML_BOX,
          'article min-h-60 px-4 py-3 outline-none empty:before:text-faint empty:before:content-[attr(aria-placeholder)] [&_img]:max-h-90',
        )}
      />
      <p className="px-4 pb-2.5 text-right text-hint text-faint tabular-nums">{length}/10000</p>
    </>
  );
}
