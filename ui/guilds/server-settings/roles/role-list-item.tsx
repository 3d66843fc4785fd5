import { memo, useState } from 'react';
import { HexColorPicker } from 'react-colorful';
import { IconButton } from '../../../kit/controls/icon-button.tsx';
import { CrownIcon, TrashIcon } from '../../../kit/display/icons.ts';
import { Floating } from '../../../kit/layers/floating.tsx';
import { usePopup } from '../../../kit/layers/popup.ts';
import { SortableRow } from '../sortable-list.tsx';
import { ADMIN_ROLE, type Role, type RoleEditor, roleColorAt } from './role-editor.ts';

interface RoleListItemProps {
  role: Role;
  index: number;
  selected: boolean;
  editor: RoleEditor;
  onDelete: (role: Role) => void;
}

function NameField({ name, onEnd }: { name: string; onEnd: (name?: string) => void }) {
  return (
    <input
      aria-label="角色名称"
      defaultValue={name}
      maxLength={50}
      // biome-ignore lint/a11y/noAutofocus: it takes the place of the name that was just pressed.
      autoFocus
      onFocus={(event) => event.target.select()}
      // Selecting text must not drag the row.
      onPointerDown={(event) => event.stopPropagation()}
      onBlur={(event) => onEnd(event.target.value.trim())}
      onKeyDown={({ key, nativeEvent, currentTarget: field }) => {
        if (nativeEvent.isComposing || (key !== 'Enter' && key !== 'Escape')) return;
        if (key === 'Escape') field.value = name;
        field.blur();
      }}
      className="h-7 min-w-0 grow rounded-s bg-window px-2 outline outline-accent"
    />
  );
}

export const RoleListItem = memo(function RoleListItem({ role, index, selected, editor, onDelete }: RoleListItemProps) {
  const picker = usePopup();
  const [renaming, setRenaming] = useState(false);
  const locked = role.name === ADMIN_ROLE;
  const color = role.color || roleColorAt(index);

  const rename = (name?: string) => {
    setRenaming(false);
    if (name && name !== role.name) editor.edit(role.id, { name });
  };

  return (
    <SortableRow id={role.id} fixed={locked} className={selected ? 'bg-hover' : ''}>
      <IconButton label={`${role.name}的颜色`} tip={false} size="s" onClick={picker.toggle} className="-ml-1">
        <span className="size-3 rounded-full" style={{ background: color }} />
      </IconButton>
      {renaming ? (
        <NameField name={role.name} onEnd={rename} />
      ) : (
        <>
          <button
            type="button"
            aria-current={selected}
            onClick={() => editor.select(role.id)}
            onDoubleClick={() => setRenaming(!locked)}
            onKeyDown={({ key }) => key === 'F2' && setRenaming(!locked)}
            className="flex h-full min-w-0 grow items-center gap-1.5 rounded-s text-left -outline-offset-2"
            style={{ color }}
          >
            {locked && <CrownIcon className="size-4" />}
            <span className="truncate">{role.name}</span>
          </button>
          {!locked && (
            <IconButton
              label={`删除角色 ${role.name}`}
              tip={false}
              size="s"
              onClick={() => onDelete(role)}
              className="opacity-0 group-hover:opacity-100 focus-visible:opacity-100"
            >
              <TrashIcon />
            </IconButton>
          )}
        </>
      )}
      {picker.anchor && (
        <Floating anchor={picker.anchor} onClose={picker.close} align="start" className="p-4">
          <HexColorPicker color={color} onChange={(next) => editor.edit(role.id, { color: next })} />
        </Floating>
      )}
    </SortableRow>
  );
});
