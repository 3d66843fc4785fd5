/*
 * Shows a user's profile in a dialog, with a private note that can be edited in place and buttons
 * to message or befriend the user. The modal opens only when there is a friend to show and passes
 * everything else to the profile, which works out from the two user ids and the friendship which
 * actions appear. The note section keeps its own copy of the note, fed by the prop, by a fetch and
 * by successful saves.
 */
import { useEffect, useState } from 'react';
import { Button } from '../../kit/controls/button.tsx';
import { ChatIcon, CloseIcon, EditIcon, InfoIcon, UserPlusIcon } from '../../kit/display/icons.ts';
import { Turns } from '../../kit/flow.ts';
import { DialogShell } from '../../kit/layers/dialog-shell.tsx';
import type { UserCardProfile } from '../../service/people/friend.ts';
import { UserAvatar } from '../../service/people/user-avatar.tsx';
import { NoteField, useNoteEditor } from './note-editor.tsx';
import { Activity, Bio, Cover, CoverButton, Identity, ProfileSection } from './profile.tsx';
import { getUserNotes, hasUserNote, resolveUserNote, updateFriendNote } from './user-notes.ts';

export interface FriendProfileModalProps {
  open: boolean;
  onClose: () => void;
  friend: UserCardProfile | null | undefined;
  /** Hides the note, message and add-friend actions on the user's own profile. */
  currentUserId?: string;
  isFriend?: boolean;
  /** Whether the note is editable; defaults to `isFriend`. */
  canEditNote?: boolean;
  /** Overrides how the note is saved; a failure is shown in the dialog. */
  onUpdateNote?: (note: string) => unknown;
  /** Omit to hide the message button. */
  onMessage?: () => void;
  /**
   * Without it the add-friend button still appears for a non-friend, but disabled.
   */
  onAddFriend?: () => void;
  friendRequestSent?: boolean;
  addFriendPending?: boolean;
}

/** `<FriendProfileModal open={open} onClose={close} friend={friendCard(friend)} isFriend currentUserId={me} />` */
export function FriendProfileModal({ open, onClose, friend, ...profile }: FriendProfileModalProps) {
  // The key remounts the profile when the friend changes, so a half-edited note or a fetched one
  // never carries over to another user.
  return (
    <DialogShell open={open && Boolean(friend)} onClose={onClose} label={friend?.name ?? ''} width={420} height={666}>
      {friend && <FriendProfile key={friend.id} {...profile} friend={friend} onClose={onClose} />}
    </DialogShell>
  );
}

type FriendProfileProps = Omit<FriendProfileModalProps, 'open' | 'friend'> & { friend: UserCardProfile };

/** The dialog's content; fills its container. */
export function FriendProfile({
  friend,
  onClose,
  currentUserId,
  isFriend = false,
  onMessage,
  ...more
}: FriendProfileProps) {
  // The default covers only an omitted canEditNote: an explicit false keeps a friend's note
  // read-only, and an explicit true opens it for a non-friend. An empty id or the user's own
  // profile still blocks editing further down.
  const { canEditNote = isFriend, onUpdateNote, onAddFriend, friendRequestSent, addFriendPending } = more;
  const isMe = friend.id === currentUserId;
  // The footer is left out for a friend without onMessage, since it would hold no button. In the
  // add-friend label, a sent request takes precedence over a pending one.
  return (
    <>
      <Cover cover={friend.cover} className="h-40">
        <InfoIcon className="text-white/80" />
        <CoverButton label="关闭" onClick={onClose}>
          <CloseIcon />
        </CoverButton>
      </Cover>
      <div className="relative -mt-11 px-7">
        <UserAvatar userId={friend.id} avatar={friend.avatar} className="size-22 rounded-full ring-4 ring-raised" />
        <Identity friend={friend} uid={String(friend.uid ?? '').trim()} />
      </div>
      <div className="grid min-h-0 grow grid-cols-1 content-start gap-5 overflow-y-auto px-7 pt-5 pb-6 fade-ends [--fade-top:20px]">
        <Activity friend={friend} />
        <PrivateNote
          userId={friend.id}
          note={friend.note ?? ''}
          editable={canEditNote && friend.id !== '' && !isMe}
          onUpdate={onUpdateNote}
        />
        <Bio text={friend.bio} />
      </div>
      {!isMe && (onMessage || !isFriend) && (
        <footer className="flex gap-2.5 px-7 pb-7">
          {onMessage && (
            <Button look="primary" onClick={onMessage} className="grow basis-0">
              <ChatIcon />
              私信
            </Button>
          )}
          {!isFriend && (
            <Button
              onClick={onAddFriend}
              disabled={!onAddFriend || friendRequestSent || addFriendPending}
              className="grow basis-0"
            >
              <UserPlusIcon />
              {friendRequestSent ? '已发送' : addFriendPending ? '发送中...' : '添加好友'}
            </Button>
          )}
        </footer>
      )}
    </>
  );
}

interface PrivateNoteProps {
  userId: string;
  /** The initial note; the stored one is fetched as well. */
  note: string;
  editable: boolean;
  onUpdate?: (note: string) => unknown;
}

function PrivateNote({ userId, note, editable, onUpdate }: PrivateNoteProps) {
  // The last note received as a prop, kept apart from the saved one so that only a real change of
  // the prop replaces what was fetched or saved.
  const [given, setGiven] = useState(note);
  const [saved, setSaved] = useState(note);
  // Adjusting state during render makes React render again before it commits, so the old note is
  // not shown first. If the prop goes from A to B, both states become B; if the parent renders
  // again with A, a note saved meanwhile as C stays.
  if (note !== given) {
    setGiven(note);
    setSaved(note);
  }
  const [questions] = useState(() => new Turns());
  // Asks for the stored note on mount and whenever the user id changes. The cleanup ends the
  // question, so an answer arriving after that is dropped.
  useEffect(() => {
    const question = questions.next();
    getUserNotes([userId]).then(
      (notes) => {
        // When the answer has no entry for this user, the note from the prop stays. A failed fetch
        // is only logged and leaves it in place too.
        if (!question.stale && hasUserNote(notes, userId)) setSaved(resolveUserNote(notes, userId));
      },
      (error) => console.error('[FriendProfileModal] 查询私人备注失败:', error),
    );
    return () => questions.end();
  }, [questions, userId]);

  // A given onUpdate replaces the default update entirely. Awaiting it lets both a rejected
  // promise and a synchronous throw reach the catch.
  const editor = useNoteEditor(saved, async (text) => {
    try {
      await (onUpdate ? onUpdate(text) : updateFriendNote(userId, text));
    } catch (error) {
      console.error('[FriendProfileModal] 更新备注失败:', error);
      // Rethrowing hands the failure to the editor. Without it, execution would continue below and
      // show the unsaved text as the saved note.
      throw error;
    }
    // Ignore a pending fetch, which could still return the old note.
    questions.end();
    setSaved(text);
  });

  return (
    <ProfileSection title="我的备注">
      {editor.editing ? (
        <>
          <NoteField editor={editor} />
          <div className="mt-2 flex justify-end gap-2">
            <Button size="s" disabled={editor.saving} onClick={editor.cancel}>
              取消
            </Button>
            <Button size="s" look="primary" disabled={editor.saving} onClick={editor.save}>
              {editor.saving ? '保存中' : '确定'}
            </Button>
          </div>
        </>
      ) : (
        <button
          type="button"
          disabled={!editable}
          onClick={editor.open}
          className="flex h-10 w-full items-center gap-2 rounded-s bg-page px-3 text-left enabled:hover:bg-hover"
        >
          <span className={`grow truncate ${saved ? '' : 'text-muted'}`}>
            {saved || (editable ? '点击添加备注' : '成为好友或加入共同服务器后可添加备注')}
          </span>
          <EditIcon className="size-4 text-faint" />
        </button>
      )}
    </ProfileSection>
  );
}
