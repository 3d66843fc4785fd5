import { createContext, type PointerEvent, type ReactNode, useContext } from 'react';
import { classes } from '../classes.ts';
import { CheckIcon } from '../display/icons.ts';
import { Floating, type FloatingProps } from './floating.tsx';

const CloseMenu = createContext(() => {});

export interface MenuProps extends FloatingProps {
  /** In pixels; defaults to the width of the items, and at least 200. */
  width?: number;
}

/** Opened by `usePopup`; `<Menu anchor={…} onClose={…}><MenuItem onSelect={copy}>复制</MenuItem></Menu>` */
export function Menu({ className, style, width, onClose, ...menu }: MenuProps) {
  return (
    <CloseMenu value={onClose}>
      <Floating
        role="menu"
        gap={4}
        onContextMenuCapture={(event) => event.preventDefault()}
        {...menu}
        onClose={onClose}
        style={{ width, transitionDuration: '100ms', ...style }}
        className={classes(`p-1.5 ${width ? '' : 'min-w-50'}`, className)}
      />
    </CloseMenu>
  );
}

interface MenuItemProps {
  children: ReactNode;
  onSelect?: () => void;
  icon?: ReactNode;
  /** Shown at the right end: a shortcut, a state. */
  end?: ReactNode;
  danger?: boolean;
  disabled?: boolean;
  /** For an item that is on or off. */
  checked?: boolean;
  /** How `checked` is drawn: a tick, a tick for one choice of several, a check box in the icon's place, a switch. */
  mark?: 'tick' | 'radio' | 'box' | 'switch';
  /** Selecting the item leaves the menu open. */
  keepOpen?: boolean;
}

export function MenuItem({
  children,
  onSelect,
  icon,
  end,
  danger,
  disabled,
  checked,
  mark = 'tick',
  keepOpen,
}: MenuItemProps) {
  const close = useContext(CloseMenu);
  const role = mark === 'radio' ? 'menuitemradio' : 'menuitemcheckbox';
  return (
    <button
      type="button"
      {...(checked === undefined ? { role: 'menuitem' } : { role, 'aria-checked': checked })}
      disabled={disabled}
      tabIndex={-1}
      onClick={() => {
        if (!keepOpen) close();
        onSelect?.();
      }}
      onPointerMove={followPointer}
      onPointerLeave={followPointer}
      className={`group flex h-8.5 w-full items-center gap-2 rounded-s px-2.5 text-left whitespace-nowrap outline-none focus:bg-hover disabled:opacity-45 [&>svg]:size-4.5 [&>svg]:shrink-0 ${mark === 'radio' && checked ? 'bg-accent-soft' : ''} ${danger ? 'text-danger-text' : 'text-text'}`}
    >
      {mark === 'box' ? <BoxMark /> : icon}
      <span className="min-w-0 grow truncate">{children}</span>
      {end && <span className="text-hint text-faint">{end}</span>}
      {mark === 'switch' && <SwitchMark />}
      {checked && (mark === 'tick' || mark === 'radio') && <CheckIcon className="text-accent" />}
    </button>
  );
}

/** Hovering focuses the item, so that pointer and keyboard share one highlight, unless a field has the focus. */
function followPointer({ type, currentTarget: item }: PointerEvent<HTMLElement>) {
  const menu = item.closest<HTMLElement>('[role=menu]');
  if (menu?.querySelector('input:focus:not([type=range])')) return;
  if (type === 'pointermove') item.focus({ preventScroll: true });
  else if (document.activeElement === item) menu?.focus({ preventScroll: true });
}

function BoxMark() {
  return (
    <span className="m-px grid size-4 shrink-0 place-items-center rounded-[4px] border-[1.5px] border-muted text-on-accent group-aria-checked:border-accent group-aria-checked:bg-accent">
      <CheckIcon className="invisible size-3 group-aria-checked:visible" strokeWidth={3.5} />
    </span>
  );
}

function SwitchMark() {
  return (
    <span className="h-4.5 w-8 shrink-0 rounded-full bg-white/14 p-0.5 transition-colors group-aria-checked:bg-accent forced-colors:outline">
      <span className="block size-3.5 rounded-full bg-white transition-transform duration-150 group-aria-checked:translate-x-3.5 forced-colors:bg-[CanvasText]" />
    </span>
  );
}

export function MenuLine() {
  return <hr className="mx-1 my-1.5 border-line" />;
}
