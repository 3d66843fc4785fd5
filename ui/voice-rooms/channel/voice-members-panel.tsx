/*
 * Lists channel members in a side panel with a search field. The search text is local state, so it
 * is gone once the panel unmounts; filtering happens on each render, and choosing a row only
 * reports the member and the mouse event to the caller.
 */
import { type MouseEvent, memo, useState } from 'react';
import { SearchBox } from '../../kit/controls/search-box.tsx';
import { EmptyState } from '../../kit/display/empty-state.tsx';
import { SearchIcon, UsersIcon, WaveIcon } from '../../kit/display/icons.ts';
import { AvatarRow } from '../../service/people/avatar-row.tsx';
import { UserAvatar } from '../../service/people/user-avatar.tsx';
import { SidePanel } from '../panels/side-panel.tsx';
import type { TileParticipant } from '../tiles/participant-status.ts';

interface VoiceMembersPanelProps {
  members: readonly TileParticipant[];
  onChoose: (member: TileParticipant, event: MouseEvent) => void;
  onClose: () => void;
}

/** Lists all members of the channel, including those without a mic seat. */
export function VoiceMembersPanel({ members, onChoose, onClose }: VoiceMembersPanelProps) {
  const [search, setSearch] = useState('');
  // An empty or blank search becomes an empty string, which every text includes, so the whole list
  // is shown.
  const wanted = search.trim().toLocaleLowerCase();
  // Name and id are searched as one lower-case text, which lets a user be found by either.
  const found = members.filter(({ name, id }) => `${name} ${id}`.toLocaleLowerCase().includes(wanted));
  // The count in the title remains that of all members during a search. Left and right click on a
  // row do the same.
  return (
    <SidePanel
      title="频道成员"
      icon={<UsersIcon />}
      count={members.length}
      className="w-95 bg-panel transition-transform duration-200 ease-out starting:translate-x-full"
      onClose={onClose}
    >
      <SearchBox placeholder="搜索当前频道成员" value={search} onChange={setSearch} className="mx-4 mb-2 shrink-0" />
      {found.length === 0 ? (
        <EmptyState icon={<SearchIcon />} title="当前频道没有匹配成员" className="mt-10" />
      ) : (
        <ul className="overflow-y-auto px-2 pb-2">
          {found.map((member) => (
            <li key={member.id}>
              <button
                type="button"
                onClick={(event) => onChoose(member, event)}
                onContextMenu={(event) => onChoose(member, event)}
                className="block w-full rounded-s pr-3 text-left -outline-offset-2 transition-colors hover:bg-hover/60"
              >
                <Member id={member.id} name={member.name} avatar={member.avatar} isSpeaking={member.isSpeaking} />
              </button>
            </li>
          ))}
        </ul>
      )}
    </SidePanel>
  );
}

/**
 * Takes single fields instead of the member object, so a rebuilt list with equal values doesn't
 * render its rows again. A member without a name is shown by id.
 */
const Member = memo(({ id, name, avatar, isSpeaking }: TileParticipant) => (
  <AvatarRow size={32} avatar={<UserAvatar userId={id} avatar={avatar} className="size-full" />}>
    <span className="grow truncate">{name || id}</span>
    {isSpeaking && <WaveIcon role="img" aria-hidden={false} aria-label="正在说话" className="size-4.5 text-accent" />}
  </AvatarRow>
));
