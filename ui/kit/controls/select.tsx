/*
 * Offers a single choice from a list that opens from a combobox button. `Select` finds the chosen
 * option, draws the trigger and mounts `OptionList` while the popup has an anchor; `OptionList`
 * filters, takes focus and reports the choice. The value is the caller's, and the search text
 * lasts only as long as one opening of the list.
 */
import { useId, useLayoutEffect, useRef, useState } from 'react';
import { classes } from '../classes.ts';
import { ChevronDownIcon, ChevronUpIcon, CloseIcon, SearchIcon } from '../display/icons.ts';
import { Floating } from '../layers/floating.tsx';
import { usePopup } from '../layers/popup.ts';
import { passesSearch, type SelectOption } from './behaviour/select-search.ts';
import type { ControlProps } from './labelled.tsx';

export interface SelectProps extends ControlProps {
  /**
   * Values must be unique: they serve as React keys, and the trigger shows the first option that
   * matches `value`.
   */
  options: readonly SelectOption[];
  /**
   * A value that matches no option shows the placeholder.
   */
  value: string;
  /** Receives the chosen value, or an empty string when the choice is cleared. */
  onChange: (value: string) => void;
  placeholder?: string;
  allowClear?: boolean;
  searchable?: boolean;
  searchPlaceholder?: string;
  emptyText?: string;
  /** The option list's maximum height, in pixels. */
  maxHeight?: number;
  /**
   * Pixels between neighbouring options, 2 by default.
   */
  optionGap?: number;
  placement?: 'bottom' | 'top';
  disabled?: boolean;
  /** The accessible name, when there is no visible label. */
  label?: string;
  /** The option list's accessible name, if different from `label`. */
  listLabel?: string;
  className?: string;
  triggerClassName?: string;
  menuClassName?: string;
  optionClassName?: string;
  /**
   * Takes the place of the default highlight rather than adding to it.
   */
  selectedOptionClassName?: string;
}

/** `<Select options={games} value={gameId} onChange={setGameId} searchable allowClear />` */
export function Select(select: SelectProps) {
  const { options, value, onChange, placeholder = '请选择', allowClear, searchable, disabled, label } = select;
  // The anchor doubles as the open flag: it is set while the popup is open.
  const list = usePopup();
  const listId = useId();
  const chosen = options.find((option) => option.value === value);
  // The clear button takes the arrow's place at the right edge, so it is offered only while the
  // list is closed. A value without a matching option can't be cleared here.
  const clearable = allowClear && chosen && !list.anchor && !disabled;
  // With no options and no search field there is nothing to show, so no list is mounted and
  // `aria-expanded` stays false. A searchable select still opens, with `emptyText` in its list.
  const listed = list.anchor && (options.length > 0 || searchable);
  const Arrow = list.anchor ? ChevronUpIcon : ChevronDownIcon;
  return (
    <div className={classes('relative', select.className)}>
      <button
        type="button"
        role="combobox"
        id={select.id}
        aria-invalid={select['aria-invalid']}
        aria-describedby={select['aria-describedby']}
        aria-label={label}
        aria-haspopup="listbox"
        aria-expanded={Boolean(listed)}
        aria-controls={listed ? listId : undefined}
        disabled={disabled}
        onClick={list.toggle}
        onKeyDown={(event) => {
          // Other keys keep the button's native behaviour, such as Enter and Space pressing it.
          if (event.key !== 'ArrowDown' && event.key !== 'ArrowUp') return;
          // Keeps the arrow keys from scrolling the page.
          event.preventDefault();
          // Opens through the same click handler as the mouse. The check matters because that
          // handler toggles: without it, an arrow key would close an open list.
          if (!list.anchor) event.currentTarget.click();
        }}
        className={classes(
          'flex h-10 w-full items-center gap-2 rounded-s bg-window pr-9 pl-3 text-left text-body outline outline-line transition-[outline-color] hover:outline-faint focus-visible:outline-2 focus-visible:outline-accent aria-expanded:outline-2 aria-expanded:outline-accent aria-invalid:outline-2 aria-invalid:outline-danger disabled:opacity-45',
          select.triggerClassName,
        )}
      >
        <span className={`grow truncate ${chosen ? '' : 'text-faint'}`}>{chosen?.label ?? placeholder}</span>
        {chosen?.hint && <span className="max-w-1/2 shrink-0 truncate text-note text-faint">{chosen.hint}</span>}
      </button>
      {clearable ? (
        <button
          type="button"
          aria-label="清除"
          onClick={() => onChange('')}
          className="absolute inset-y-0 right-0 grid w-9 place-items-center text-faint hover:text-text"
        >
          <CloseIcon className="size-4" />
        </button>
      ) : (
        <Arrow className="pointer-events-none absolute inset-y-0 right-2.5 my-auto size-4 text-faint" />
      )}
      {listed && <OptionList {...select} listId={listId} anchor={list.anchor as HTMLElement} onClose={list.close} />}
    </div>
  );
}

/**
 * Mounted anew for each opening, so the search starts empty and the effect below runs once per
 * opening. The list is as wide as its trigger.
 */
function OptionList({
  listId,
  anchor,
  onClose,
  options,
  value,
  onChange,
  label,
  listLabel = label,
  searchable,
  searchPlaceholder = '搜索',
  emptyText = '暂无匹配结果',
  maxHeight = 280,
  optionGap = 2,
  placement = 'bottom',
  menuClassName = '',
  optionClassName = '',
  selectedOptionClassName = 'bg-accent-soft text-accent',
}: SelectProps & { listId: string; anchor: HTMLElement; onClose: () => void }) {
  const [search, setSearch] = useState('');
  // Takes the focus on opening: the search field if there is one, otherwise the selected option.
  // The two are different elements, hence the casts where the ref is attached.
  const start = useRef<HTMLElement>(null);
  const list = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => {
    // Without a search field or a selected option the ref is null, and focus stays where it was.
    start.current?.focus();
    // Fix the list's height, so that filtering doesn't flip it to the other side of the trigger.
    if (list.current) list.current.style.minHeight = `${list.current.offsetHeight}px`;
  }, []);
  // Filtering keeps the order of `options`. Without `searchable` the full list is used as it is.
  const found = searchable ? options.filter((option) => passesSearch(option, search)) : options;
  return (
    <Floating
      anchor={anchor}
      onClose={onClose}
      side={placement}
      gap={4}
      className={classes('flex flex-col overflow-hidden', menuClassName)}
      style={{ width: anchor.offsetWidth }}
    >
      {searchable && (
        <label className="flex items-center gap-2 border-line border-b px-3">
          <SearchIcon className="size-4 text-faint" />
          <input
            ref={start as React.RefObject<HTMLInputElement>}
            value={search}
            onChange={(event) => setSearch(event.target.value)}
            placeholder={searchPlaceholder}
            className="h-10 min-w-0 grow outline-none"
          />
        </label>
      )}
      <div
        ref={list}
        id={listId}
        role="listbox"
        aria-label={listLabel}
        className="flex flex-col overflow-y-auto overscroll-contain p-1.5"
        style={{ maxHeight, gap: optionGap }}
      >
        {found.map((option) => {
          // For `value` "b" among "a", "b" and "c", the second option alone gets the highlight
          // and, when there is no search field, the focus.
          const selected = option.value === value;
          return (
            <button
              key={option.value}
              ref={selected && !searchable ? (start as React.RefObject<HTMLButtonElement>) : undefined}
              type="button"
              role="option"
              aria-selected={selected}
              disabled={option.disabled}
              tabIndex={-1}
              onClick={() => {
                // The choice is reported before the list closes. Pressing the selected option
                // reports the same value again.
                onChange(option.value);
                onClose();
              }}
              className={classes(
                'flex min-h-8.5 shrink-0 items-center gap-2 rounded-s px-2.5 text-left outline-none enabled:hover:bg-hover focus-visible:bg-hover disabled:opacity-45',
                classes(optionClassName, selected ? selectedOptionClassName : ''),
              )}
            >
              <span className="grow truncate">{option.label}</span>
              {option.hint && <span className="max-w-1/2 shrink-0 truncate text-note text-faint">{option.hint}</span>}
            </button>
          );
        })}
        {found.length === 0 && <p className="py-5 text-center text-note text-faint">{emptyText}</p>}
      </div>
    </Floating>
  );
}
