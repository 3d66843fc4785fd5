/*
 * Renders one post as a row: the main area opens the post, or the editor if it is a draft, and a
 * button at the right edge opens a menu of actions. The row only reports which action was chosen;
 * its parent knows the post and decides whether to ask first. The popup's anchor drives the menu,
 * the expanded state and the lasting hover background.
 */
import { IconButton } from '../../../kit/controls/icon-button.tsx';
import { EditIcon, FileIcon, MegaphoneIcon, MoreIcon, PinIcon, TrashIcon } from '../../../kit/display/icons.ts';
import { Tag } from '../../../kit/display/tag.tsx';
import { Menu, MenuItem, MenuLine } from '../../../kit/layers/menu.tsx';
import { usePopup } from '../../../kit/layers/popup.ts';
import {
  COMMUNITY_POST_STATUS,
  type CommunityPost,
  communityPostDestinationLabel,
  communityPostStatusLabel,
} from '../post.ts';
import type { PostAction } from '../post-queries.ts';
import { formatRelativePostTime } from '../post-time.ts';

interface ManagedPostRowProps {
  post: CommunityPost;
  /**
   * Passed to the menu button only; the main area can still be clicked.
   */
  busy: boolean;
  onOpen: () => void;
  onEdit: () => void;
  onAction: (action: PostAction) => void;
}

export function ManagedPostRow({ post, busy, onOpen, onEdit, onAction }: ManagedPostRowProps) {
  const menu = usePopup();
  const { title, pinned } = post;
  // These two flags follow the stored status alone, while the tag also weighs the times. A post
  // with status 1 whose end time has passed is tagged 已过期, yet its menu offers 下架.
  const isDraft = post.status === COMMUNITY_POST_STATUS.draft;
  // Drafts and offline posts both send `resume`, which `moderatePost` turns into the published
  // status; only the wording of the menu item differs.
  const isOffline = post.status === COMMUNITY_POST_STATUS.offline;
  // Judged by the clock at the time of rendering, so a post that falls due changes its tag only
  // when the row renders again.
  const status = communityPostStatusLabel(post);
  // The menu button is a sibling laid over the main button, because HTML does not allow a button
  // inside another. The `pr-14` padding keeps the text clear of it.
  return (
    <div
      className={`relative flex h-18 items-center rounded-m transition-colors hover:bg-hover/60 ${menu.anchor ? 'bg-hover/60' : ''}`}
    >
      <button
        type="button"
        aria-label={`${isDraft ? '编辑' : '查看'}${title}`}
        onClick={isDraft ? onEdit : onOpen}
        className="flex size-full items-center gap-2.5 rounded-m pr-14 pl-3 text-left -outline-offset-2"
      >
        <Tag tone="quiet" className="h-6 px-2 text-hint">
          {communityPostDestinationLabel(post)}
        </Tag>
        <span className={`truncate text-lead font-medium ${title ? '' : 'text-faint'}`}>{title || '未命名内容'}</span>
        <Tag tone={status === '发布中' ? 'success' : 'quiet'}>{status}</Tag>
        {pinned && <Tag>置顶</Tag>}
        <time className="ml-auto shrink-0 pl-3 text-note text-faint max-[639px]:hidden">
          {formatRelativePostTime(post.createdAt)}
        </time>
      </button>
      <IconButton
        label={`管理${title}`}
        tip={false}
        aria-haspopup="menu"
        aria-expanded={menu.anchor !== undefined}
        busy={busy}
        onClick={menu.toggle}
        className="absolute right-3"
      >
        <MoreIcon />
      </IconButton>
      {menu.anchor && (
        <Menu anchor={menu.anchor} align="end" width={212} onClose={menu.close}>
          <MenuItem icon={<EditIcon />} onSelect={onEdit}>
            编辑
          </MenuItem>
          <MenuItem icon={<PinIcon />} onSelect={() => onAction('togglePinned')}>
            {pinned ? '取消列表置顶' : '列表置顶'}
          </MenuItem>
          <MenuItem icon={<MegaphoneIcon />} onSelect={() => onAction('announce')}>
            公告推送
          </MenuItem>
          <MenuItem icon={<FileIcon />} onSelect={() => onAction(isDraft || isOffline ? 'resume' : 'takeOffline')}>
            {isDraft ? '发布' : isOffline ? '恢复上架' : '下架'}
          </MenuItem>
          <MenuLine />
          <MenuItem danger icon={<TrashIcon />} onSelect={() => onAction('delete')}>
            删除
          </MenuItem>
        </Menu>
      )}
    </div>
  );
}
