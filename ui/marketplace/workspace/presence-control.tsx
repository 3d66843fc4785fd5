/*
 * Shows the companion's presence as a button with a coloured dot and opens a radio menu to change
 * it. The component holds only the popup's state: the presence comes in through `state`, and a
 * choice goes out through `onChange`, so the button changes once the parent passes the new value.
 * One table of options feeds the button and the menu.
 */
import { Button } from '../../kit/controls/button.tsx';
import { ChevronDownIcon } from '../../kit/display/icons.ts';
import { Menu, MenuItem } from '../../kit/layers/menu.tsx';
import { usePopup } from '../../kit/layers/popup.ts';
import type { CompanionPresenceState } from '../../service/companion/companion.ts';

/**
 * The order matters twice: the menu lists the options in it, and `PresenceControl` falls back to
 * the one at index 2.
 */
const COMPANION_PRESENCE_OPTIONS = [
  { value: 'accepting', label: '接单中', color: 'bg-success' },
  { value: 'away', label: '暂时离开', color: 'bg-warning' },
  { value: 'resting', label: '休息中', color: 'bg-faint' },
] as const;

interface PresenceControlProps {
  state: CompanionPresenceState;
  disabled: boolean;
  /** A change is pending. Unlike `disabled`, this keeps the focus on the button. */
  busy: boolean;
  /**
   * Called only for a value that differs from `state`; picking the checked item does nothing.
   */
  onChange: (state: CompanionPresenceState) => void;
}

const dot = (color: string) => <span className={`size-2 shrink-0 rounded-full ${color}`} />;

export function PresenceControl({ state, disabled, busy, onChange }: PresenceControlProps) {
  const menu = usePopup();
  // Closes a menu left open when the control becomes disabled or busy, so that no second choice
  // can be made during a change. The check on `anchor` keeps this call during rendering from
  // repeating once the menu is closed.
  if (menu.anchor && (disabled || busy)) menu.close();
  // A state outside the table is shown as resting. The menu compares with the raw `state`, so no
  // item is checked then and resting can still be chosen.
  const shown = COMPANION_PRESENCE_OPTIONS.find(({ value }) => value === state) ?? COMPANION_PRESENCE_OPTIONS[2];
  return (
    <>
      <Button
        aria-label={`接单状态：${shown.label}`}
        aria-haspopup="menu"
        aria-expanded={Boolean(menu.anchor)}
        disabled={disabled}
        busy={busy}
        onClick={menu.toggle}
        className="w-36 gap-2 px-4"
      >
        {dot(shown.color)}
        <span className="grow text-left">{shown.label}</span>
        <ChevronDownIcon className="size-4 text-muted" />
      </Button>
      {menu.anchor && (
        <Menu aria-label="选择接单状态" anchor={menu.anchor} onClose={menu.close} side="bottom" width={144}>
          {COMPANION_PRESENCE_OPTIONS.map(({ value, label, color }) => (
            <MenuItem
              key={value}
              mark="radio"
              icon={dot(color)}
              checked={value === state}
              onSelect={() => value !== state && onChange(value)}
            >
              {label}
            </MenuItem>
          ))}
        </Menu>
      )}
    </>
  );
}
