import { createStore, useStore } from '../../kit/store.ts';

interface MemberChange {
  guildId: string;
  userIds: readonly number[];
}

/**
 * The running changes of members, until these have been read again. Kept outside the screens, any of which may be left
 * and opened anew meanwhile: a role given to a member whose roles are out of date would take away the previous one.
 */
const changes = createStore<readonly MemberChange[]>([]);

export async function whileChanging(guildId: string, userIds: readonly number[], work: () => Promise<void>) {
  const change = { guildId, userIds };
  changes.set((now) => [...now, change]);
  await work().finally(() => changes.set((now) => now.filter((other) => other !== change)));
}

/** `const isChanging = useChangingMembers(guildId); <Button disabled={isChanging(member.user_id)}>` */
export function useChangingMembers(guildId: string): (userId: number) => boolean {
  const running = useStore(changes).filter((change) => change.guildId === guildId);
  return (userId) => running.some(({ userIds }) => userIds.includes(userId));
}
