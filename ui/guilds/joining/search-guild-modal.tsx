/*
 * Renders the community search: a text field with a list of matching guilds and, for a valid
 * invite, a row on top. Typed text becomes the query only after a pause, and useGuildSearch turns
 * that query into guilds and an invite. The results function then picks one state to show, from
 * the opening hint through searching and failure to the list. Choosing a guild opens its page,
 * while choosing the invite accepts it first; both then close the dialog.
 */
import { type ReactNode, useEffect, useRef, useState } from 'react';
import { IconButton } from '../../kit/controls/icon-button.tsx';
import { formatCompactCount } from '../../kit/display/compact-count.ts';
import { EmptyState } from '../../kit/display/empty-state.tsx';
import { ChevronRightIcon, CloseIcon, CompassIcon, SearchIcon } from '../../kit/display/icons.ts';
import { Tag } from '../../kit/display/tag.tsx';
import { useTimeout } from '../../kit/hooks/use-timeout.ts';
import { DialogShell } from '../../kit/layers/dialog-shell.tsx';
import { useRouter } from '../../kit/router.ts';
import { guildPath } from '../../service/guild/channel-path.ts';
import type { Guild } from '../../service/guild/guild.ts';
import { GuildIcon } from '../../service/guild/guild-icon.tsx';
import { type GuildInviteLink, inviteTargetLabel } from '../../service/guild/guild-invite.ts';
import { useAcceptInvite } from '../../service/guild/join-guild.ts';
import { DEFAULT_USER_AVATAR } from '../../service/pictures/cdn-url.ts';
import { useGuildSearch } from './guild-search.ts';

export interface SearchGuildModalProps {
  open: boolean;
  onClose: () => void;
}

/** Finds a community by its name, its number or an invite. */
export function SearchGuildModal({ open, onClose }: SearchGuildModalProps) {
  return (
    <DialogShell open={open} onClose={onClose} label="搜索社区" width={600} height={520}>
      <Search onClose={onClose} />
    </DialogShell>
  );
}

/**
 * Milliseconds before typed text becomes the query, which spares a request for each key pressed.
 */
const PAUSE = 300;

function Search({ onClose }: { onClose: () => void }) {
  const [text, setText] = useState('');
  const [query, setQuery] = useState('');
  const wanted = text.trim();
  const input = useRef<HTMLInputElement>(null);
  useEffect(() => input.current?.focus(), []);
  // Emptied text is taken over with no delay, so the old query doesn't linger for the length of
  // the pause.
  useTimeout(() => setQuery(wanted), wanted ? PAUSE : 0, wanted);
  // `wanted && query` is empty as soon as the field is, which turns the guild search off without
  // waiting for the timer.
  const { searching, guilds, invite, code, inviteInvalid } = useGuildSearch(wanted && query);
  const nothing = guilds.length === 0 && !invite;

  const router = useRouter();
  const accept = useAcceptInvite();
  const [accepting, setAccepting] = useState(false);
  // A second click while an invite is being accepted does nothing. On failure the dialog stays
  // open and the row can be clicked again.
  const enter = async () => {
    if (!code || accepting) return;
    setAccepting(true);
    try {
      await accept(code);
      onClose();
    } catch (error) {
      console.error('[SearchGuildModal] 接受服务器邀请失败:', error);
    } finally {
      setAccepting(false);
    }
  };

  // The order of these checks matters, since several can hold at once and the first one wins.
  const results = () => {
    if (!wanted) return <Message icon={<CompassIcon />} title="搜索你感兴趣的社区" />;
    // During the pause the results still belong to the old query. If 'ab' found nothing and 'abc'
    // is typed, this shows the search as running instead of claiming that 'abc' has no match.
    // Earlier hits, however, stay visible until the query changes.
    if (searching || (nothing && query !== wanted)) return <Message title="搜索中..." />;
    // An invalid code is reported only when no guild matched either, because the same text may
    // also be an ordinary search word.
    if (nothing && inviteInvalid) return <Message title="邀请链接已失效" hint="请确认链接或邀请码是否正确" />;
    if (nothing) return <Message title="未找到匹配的服务器" hint="换个关键词试试" />;
    return (
      <div className="min-h-0 grow overflow-y-auto p-2">
        {invite && <InviteRow invite={invite} disabled={accepting} onClick={enter} />}
        {guilds.map((guild) => (
          <GuildRow
            key={guild.id}
            guild={guild}
            onClick={() => {
              void router.push(guildPath(guild.id));
              onClose();
            }}
          />
        ))}
      </div>
    );
  };

  return (
    <>
      <label className="flex h-14 shrink-0 items-center gap-3 border-b border-line pr-3 pl-5">
        <SearchIcon className="size-5 text-faint" />
        <input
          ref={input}
          placeholder="搜索服务器、邀请码"
          value={text}
          onChange={(event) => setText(event.target.value)}
          className="h-full min-w-0 grow text-lead outline-none"
        />
        {wanted && (
          <IconButton
            label="清空"
            tip={false}
            onClick={() => {
              // The button vanishes once the text is empty, so the focus has to return to the
              // field.
              setText('');
              input.current?.focus();
            }}
          >
            <CloseIcon />
          </IconButton>
        )}
      </label>
      {results()}
    </>
  );
}

const Message = ({ icon = <SearchIcon />, ...words }: { icon?: ReactNode; title: string; hint?: string }) => (
  <EmptyState icon={icon} {...words} className="grow pb-14" />
);

interface FoundProps {
  avatar?: string;
  name: string;
  tag?: ReactNode;
  about: string;
  counts: ReactNode;
  /**
   * Set on the invite's row while it is being accepted; guild rows leave it out and stay
   * clickable.
   */
  disabled?: boolean;
  onClick: () => void;
}

/**
 * The common layout of invite and guild rows. Props not named here, `disabled` and `onClick`, are
 * spread onto the button. The default picture is a fallback only when an avatar was given.
 */
function Found({ avatar, name, tag, about, counts, ...button }: FoundProps) {
  return (
    <button
      type="button"
      {...button}
      className="flex h-16 w-full items-center gap-3 rounded-m px-3 text-left transition-colors enabled:hover:bg-hover/60 disabled:opacity-45"
    >
      <GuildIcon icon={avatar} fallback={avatar ? DEFAULT_USER_AVATAR : undefined} className="size-11 rounded-m" />
      <span className="min-w-0 grow">
        <span className="flex items-center gap-2">
          <b className="truncate font-medium">{name}</b>
          {tag}
        </span>
        <span className="block truncate text-hint text-muted">{about}</span>
      </span>
      <span className="flex shrink-0 items-center gap-3 text-hint text-faint tabular-nums">{counts}</span>
    </button>
  );
}

function InviteRow({ invite, ...button }: { invite: GuildInviteLink; disabled: boolean; onClick: () => void }) {
  // An invite without a target type gets a general description instead of a label for its target.
  const { server, target_type, target } = invite;
  return (
    <Found
      {...button}
      avatar={server?.avatar}
      name={server?.name || 'ZOVO 服务器'}
      tag={<Tag>邀请链接</Tag>}
      about={target_type ? inviteTargetLabel(target_type, target?.name) : '服务器邀请'}
      counts={
        <>
          {formatCompactCount(server?.online_count ?? 0)} 人在线
          <span className="flex items-center text-note text-accent">
            进入
            <ChevronRightIcon className="size-4" />
          </span>
        </>
      }
    />
  );
}

function GuildRow({ guild, onClick }: { guild: Guild; onClick: () => void }) {
  // The defaults cover counts that are undefined. The number's tag appears only if it is enabled
  // and not blank.
  const { avatar, name, sid, sid_enabled, description, online_count = 0, member_count = 0 } = guild;
  return (
    <Found
      onClick={onClick}
      avatar={avatar}
      name={name}
      tag={sid_enabled && sid?.trim() && <Tag tone="quiet">SID：{sid}</Tag>}
      about={description || '暂无介绍'}
      counts={
        <>
          <span>{formatCompactCount(online_count)} 人在线</span>
          <span>{formatCompactCount(member_count)} 订阅</span>
        </>
      }
    />
  );
}
