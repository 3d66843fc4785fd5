/*
 * Joins a button and a radio menu through one popup state: the button toggles it, and its anchor
 * both tells whether the menu is mounted and is passed on to it. The caller owns the selection, so
 * the mark moves only when selected changes.
 */
import { Button } from '../kit/controls/button.tsx';
import { ChevronDownIcon } from '../kit/display/icons.ts';
import { Menu, MenuItem } from '../kit/layers/menu.tsx';
import { usePopup } from '../kit/layers/popup.ts';

interface ChoiceMenuProps<Id> {
  /** The button's label. */
  text: string;
  /**
   * In pixels, as React reads a bare number in a style; longer text can still widen the button.
   */
  minWidth: number;
  /**
   * The ids serve as React keys too, so they must be unique.
   */
  options: readonly { id: Id; label: string }[];
  selected: Id;
  onChoose: (id: Id) => void;
}

/** A small button that opens a menu of options, one of which is chosen. */
export function ChoiceMenu<Id extends string | number>({
  text,
  minWidth,
  options,
  selected,
  onChoose,
}: ChoiceMenuProps<Id>) {
  const menu = usePopup();
  return (
    <>
      <Button
        size="s"
        round
        aria-haspopup="menu"
        aria-expanded={menu.anchor !== undefined}
        onClick={menu.toggle}
        style={{ minWidth }}
        className="h-8 justify-between bg-raised font-normal"
      >
        {text}
        <ChevronDownIcon className="text-faint" />
      </Button>
      {menu.anchor && (
        <Menu anchor={menu.anchor} onClose={menu.close} align="end" width={160}>
          {options.map(({ id, label }) => (
            <MenuItem key={id} mark="radio" checked={id === selected} onSelect={() => onChoose(id)}>
              {label}
            </MenuItem>
          ))}
        </Menu>
      )}
    </>
  );
}
