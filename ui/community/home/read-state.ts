/** Tracks which posts of a guild were opened on this machine, across all accounts. */
import { useState } from 'react';
import { listOf } from '../../kit/record.ts';
import { readStored, writeStored } from '../../service/storage.ts';

const communityReadStateKey = (guildId: string) => `zovo:community-content-read:${guildId}`;

const loadCommunityReadIds = (guildId: string): ReadonlySet<string> =>
  new Set(listOf(readStored(communityReadStateKey(guildId))).filter((id) => typeof id === 'string'));

const saveCommunityReadIds = (guildId: string, ids: ReadonlySet<string>) =>
  writeStored(communityReadStateKey(guildId), [...ids]);

/** Key the calling component by its guild. */
export function useReadState(guildId: string) {
  const [readIds, setReadIds] = useState(() => loadCommunityReadIds(guildId));
  const markRead = (posts: readonly { id: string }[]) => {
    const ids = new Set([...readIds, ...posts.map(({ id }) => id)]);
    if (ids.size === readIds.size) return;
    setReadIds(ids);
    saveCommunityReadIds(guildId, ids);
  };
  return { readIds, markRead };
}
