import { createContext, type ReactNode, useContext } from 'react';
import { stepFocus } from '../controls/arrow-keys.ts';
import { CheckIcon } from '../display/icons.ts';
import { Floating, type FloatingProps } from './floating.tsx';

const CloseMenu = createContext(() => {});

/** Opened by `usePopup`; `<Menu anchor={…} onClose={…}><MenuItem onSelect={copy}>复制</MenuItem></Menu>` */
export function Menu({ className = '', onClose, ...menu }: FloatingProps) {
  return (
    <CloseMenu value={onClose}>
      <Floating
        role="menu"
        gap={4}
        {...menu}
        onClose={onClose}
        onKeyDown={(event) => stepFocus(event, '[role^=menuitem]')}
        className={`min-w-50 p-1.5 ${className}`}
      />
    </CloseMenu>
  );
}

export interface MenuItemProps {
  children: ReactNode;
  onSelect: () => void;
  icon?: ReactNode;
  /** Stands at the right end: a shortcut, a state. */
  end?: ReactNode;
  danger?: boolean;
  disabled?: boolean;
  /** For an item that is on or off. */
  checked?: boolean;
}

export function MenuItem({ children, onSelect, icon, end, danger, disabled, checked }: MenuItemProps) {
  const close = useContext(CloseMenu);
  return (
    <button
      type="button"
      {...(checked === undefined ? { role: 'menuitem' } : { role: 'menuitemcheckbox', 'aria-checked': checked })}
      disabled={disabled}
      tabIndex={-1}
      onClick={() => {
        close();
        onSelect();
      }}
      // One mark for pointer and keys: the item under the pointer has the focus.
      onPointerMove={(event) => event.currentTarget.focus({ preventScroll: true })}
      onPointerLeave={(event) => event.currentTarget.blur()}
      className={`flex h-8.5 w-full items-center gap-2 rounded-s px-2.5 text-left whitespace-nowrap outline-none focus:bg-hover disabled:opacity-45 [&>svg]:size-4.5 ${danger ? 'text-danger' : 'text-text'}`}
    >
      {icon}
      <span className="grow">{children}</span>
      {end && <span className="text-hint text-faint">{end}</span>}
      {checked && <CheckIcon className="text-accent" />}
    </button>
  );
}

export function MenuLine() {
  return <hr className="mx-1 my-1.5 border-line" />;
}
