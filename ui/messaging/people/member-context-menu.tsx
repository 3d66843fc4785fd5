/*
 * Renders a user's context menu while it is open and has an anchor, and lets a private note be
 * edited inside it. The outer component mounts the inner one only under both conditions, so a note
 * draft is dropped with the menu. Actions come from the caller, while the note's state comes from
 * `useNoteEditor`: a menu item opens the editor, and the form below that item saves or cancels.
 * The menu's height is added up from the items shown, so the markup and that sum must change
 * together.
 */
import { useState } from 'react';
import { IconButton } from '../../kit/controls/icon-button.tsx';
import { Menu, MenuItem, MenuLine } from '../../kit/layers/menu.tsx';
import type { Anchor } from '../../kit/layers/place.ts';
import { type NoteEditor, NoteField, useNoteEditor } from './note-editor.tsx';
import { VolumeItem } from './volume-item.tsx';

export interface MemberContextMenuProps {
  open: boolean;
  onClose: () => void;
  /** The point in the window at which the menu opens. */
  anchorRect?: Anchor | null;
  volume?: number;
  showMessage?: boolean;
  showVolume?: boolean;
  addFriendLabel?: string;
  /**
   * Disables the item but leaves it in the menu, so it still counts towards the height.
   */
  addFriendDisabled?: boolean;
  note?: string;
  /**
   * Has an effect only together with `onUpdateNote`.
   */
  canEditNote?: boolean;
  onVolumeChange?: (volume: number) => void;
  onMessage?: () => void;
  /** Omit to hide the friend request item. */
  onAddFriend?: () => void;
  onProfile?: () => void;
  onReport?: () => void;
  /** Saves the note; a failure is shown in the menu. */
  onUpdateNote?: (note: string) => unknown;
}

/** The context menu of a user. The caller decides which items it has and what they do. */
export function MemberContextMenu({ open, anchorRect, ...menu }: MemberContextMenuProps) {
  return open && anchorRect ? <OpenMenu anchor={anchorRect} {...menu} /> : null;
}

function OpenMenu({
  anchor,
  onClose,
  volume = 100,
  showMessage = true,
  showVolume = true,
  addFriendLabel = '添加好友',
  addFriendDisabled = false,
  note = '',
  canEditNote = false,
  ...on
}: Omit<MemberContextMenuProps, 'open' | 'anchorRect'> & { anchor: Anchor }) {
  // The callback's result is passed on so that the editor can await it; without that, a failed
  // save would close the form like a successful one.
  const editor = useNoteEditor(note, (text) => on.onUpdateNote?.(text));
  const [shownNote, setShownNote] = useState(note);
  // Another note from the caller closes the editor and drops its draft. This runs during
  // rendering, and `shownNote` must be updated too, or the condition would stay true and the
  // render would loop.
  if (note !== shownNote) {
    setShownNote(note);
    editor.cancel();
  }
  const showNote = canEditNote && on.onUpdateNote !== undefined;
  const optionalItems = [showMessage, showVolume, on.onAddFriend, showNote].filter(Boolean).length;
  // All four optional items give 124 + 40 * 4 = 284; the open note form makes it 372, or 396 with
  // an error.
  const height = 124 + 40 * optionalItems + (editor.editing ? (editor.error ? 112 : 88) : 0);

  return (
    <Menu modal aria-label="成员菜单" anchor={anchor} gap={0} width={220} slide={height} onClose={onClose}>
      {showMessage && <MenuItem onSelect={on.onMessage}>私信</MenuItem>}
      {on.onAddFriend && (
        <MenuItem disabled={addFriendDisabled} onSelect={on.onAddFriend}>
          {addFriendLabel}
        </MenuItem>
      )}
      <MenuItem onSelect={on.onProfile}>用户资料</MenuItem>
      {showNote && (
        <MenuItem keepOpen disabled={editor.saving} onSelect={editor.open}>
          {note ? '编辑备注' : '添加备注'}
        </MenuItem>
      )}
      {showNote && editor.editing && <NoteForm editor={editor} />}
      {showVolume && (
        <>
          <MenuLine />
          <VolumeItem volume={volume} onChange={(next) => on.onVolumeChange?.(next)} />
        </>
      )}
      <MenuLine />
      <MenuItem danger onSelect={on.onReport}>
        举报
      </MenuItem>
    </Menu>
  );
}

/**
 * Both buttons are disabled during a save, so the draft can be neither sent twice nor discarded
 * before the outcome is known.
 */
function NoteForm({ editor }: { editor: NoteEditor }) {
  return (
    <div className="px-1.5 pt-1.5">
      <NoteField editor={editor} />
      <div className="mt-1.5 flex justify-end gap-1.5">
        <IconButton label="保存备注" look="filled" disabled={editor.saving} onClick={editor.save}>
          ✓
        </IconButton>
        <IconButton label="取消编辑" look="filled" disabled={editor.saving} onClick={editor.cancel}>
          ×
        </IconButton>
      </div>
    </div>
  );
}
