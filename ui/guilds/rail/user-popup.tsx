/*
 * Draws the pop-up that opens from the avatar, with a nested menu for the presence status and a
 * question before logging out. The links close the pop-up and then call back to the parent, which
 * owns the dialogs they open. Its own state covers just the status menu and the logout question,
 * and both end when the parent unmounts it. The profile is read from the current user, while the
 * status comes in as a prop and changes only through the parent.
 */
import { useState } from 'react';
import { Row } from '../../kit/controls/row.tsx';
import { BackpackIcon, ChevronRightIcon, ExitIcon, GearIcon, GiftIcon } from '../../kit/display/icons.ts';
import { Picture } from '../../kit/display/picture.tsx';
import { ConfirmDialog } from '../../kit/layers/confirm-dialog.tsx';
import { Floating } from '../../kit/layers/floating.tsx';
import { Menu, MenuItem } from '../../kit/layers/menu.tsx';
import type { Anchor } from '../../kit/layers/place.ts';
import { usePopup } from '../../kit/layers/popup.ts';
import { PRESENCE_STATUSES, type PresenceStatus } from '../../service/people/presence.ts';
import { PresenceStatusIcon } from '../../service/people/presence-status.tsx';
import { UserAvatar } from '../../service/people/user-avatar.tsx';
import { cdnUrl, DEFAULT_USER_COVER } from '../../service/pictures/cdn-url.ts';
import { useUser } from '../../service/session/current-user.ts';
import { logoutCurrentSession } from '../../service/session/logout.ts';

/**
 * There is no open flag: the parent mounts the pop-up while it has an anchor, and onClose has to
 * clear that anchor.
 */
interface UserPopupProps {
  anchor: Element | Anchor;
  onClose: () => void;
  status: PresenceStatus;
  /**
   * Called with the picked status without comparing it to the current one; the parent skips a pick
   * that changes nothing.
   */
  onStatusChange: (status: PresenceStatus) => void;
  /**
   * Serves two controls, the avatar button and the settings row, which both open the same tab.
   */
  onOpenSettings: () => void;
  onOpenBackpack: () => void;
  onOpenInvite: () => void;
  /**
   * Left out, it counts as true, so the invite link is hidden only when the caller passes false.
   */
  canInvite?: boolean;
}

/** The signed-in user's pop-up: their profile, presence status and personal links. */
export function UserPopup({ anchor, onClose, status, canInvite = true, ...on }: UserPopupProps) {
  // May be undefined while loading, so each use has a fallback. The number shown is the uid, or
  // the id if there is no uid: with no uid and id 7 the line reads "UID: 7".
  const { data: user } = useUser();
  // Separate from the pop-up's own anchor, so the status menu can open and close while the pop-up
  // stays.
  const statuses = usePopup();
  const [leaving, setLeaving] = useState(false);

  // Returns a click handler instead of acting at once, because it is called during rendering.
  const leaveFor = (open: () => void) => () => {
    // Closing unmounts this component, but the open callback still works because it sets state in
    // the parent.
    onClose();
    open();
  };
  const logOut = async () => {
    // Closes only after a successful logout, which also removes the confirm dialog rendered below.
    // Otherwise the pop-up stays and the user can try again.
    if (await logoutCurrentSession()) onClose();
  };

  // The status menu and the confirm dialog are siblings of the floating panel, not children of it.
  // A status without a label gets the label of online. The menu lists the keys of
  // PRESENCE_STATUSES in their order, so a status added there appears here too.
  return (
    <>
      <Floating
        anchor={anchor}
        onClose={onClose}
        modal
        side="top"
        gap={4}
        role="dialog"
        aria-label="个人中心"
        className="w-75 overflow-hidden"
      >
        <Picture
          src={cdnUrl(user?.cover)}
          fallback={DEFAULT_USER_COVER}
          className="h-26 w-full object-cover mask-b-from-30%"
        />
        <div className="relative -mt-9 flex items-end gap-6 pr-4 pl-5.5">
          <button
            type="button"
            aria-label="打开个人资料设置"
            onClick={leaveFor(on.onOpenSettings)}
            className="group relative shrink-0 rounded-full ring-4 ring-raised"
          >
            <UserAvatar userId={user?.id} avatar={user?.avatar} className="size-16" />
            <span className="absolute inset-0 grid place-content-center rounded-full bg-black/75 text-hint leading-4 opacity-0 transition-opacity group-hover:opacity-100">
              <span>修改</span>
              <span>资料</span>
            </span>
          </button>
          <div className="min-w-0 grow pb-1">
            <p className="truncate text-lead font-semibold">{user?.nickname || '未设置'}</p>
            <p className="truncate text-hint text-muted select-text">UID: {user?.uid ?? user?.id}</p>
          </div>
        </div>
        <div className="mt-3 grid gap-0.5 border-line border-t p-2">
          <Row
            icon={<PresenceStatusIcon status={status} size={18} />}
            end={<ChevronRightIcon className="size-4" />}
            aria-haspopup="menu"
            aria-expanded={statuses.anchor !== undefined}
            onClick={statuses.toggle}
          >
            {PRESENCE_STATUSES[status] ?? PRESENCE_STATUSES.online}
          </Row>
          <Row icon={<BackpackIcon />} onClick={leaveFor(on.onOpenBackpack)}>
            我的背包
          </Row>
          {canInvite && (
            <Row icon={<GiftIcon />} onClick={leaveFor(on.onOpenInvite)}>
              邀请有礼
            </Row>
          )}
          <Row icon={<GearIcon />} onClick={leaveFor(on.onOpenSettings)}>
            设置
          </Row>
          <Row icon={<ExitIcon />} onClick={() => setLeaving(true)}>
            退出登录
          </Row>
        </div>
      </Floating>
      {statuses.anchor && (
        <Menu
          anchor={statuses.anchor}
          onClose={statuses.close}
          side="right"
          gap={12}
          width={144}
          aria-label="在线状态"
          className="starting:-translate-x-2"
          style={{ transition: 'opacity 120ms, translate 120ms' }}
        >
          {(Object.keys(PRESENCE_STATUSES) as PresenceStatus[]).map((key) => (
            <MenuItem
              key={key}
              mark="radio"
              checked={key === status}
              icon={<PresenceStatusIcon status={key} size={18} />}
              onSelect={() => on.onStatusChange(key)}
            >
              {PRESENCE_STATUSES[key]}
            </MenuItem>
          ))}
        </Menu>
      )}
      <ConfirmDialog
        open={leaving}
        onClose={() => setLeaving(false)}
        onConfirm={logOut}
        title="退出登录"
        content="确定要退出当前账号吗？"
        confirmText="退出登录"
      />
    </>
  );
}
