// @vitest-environment happy-dom
import { expect, onTestFinished, test, vi } from 'vitest';
import { getApiRoomsQueryKey } from '../operations/rooms.ts';
import { queryClient } from '../query-client.ts';
import { setUser } from '../session/current-user.ts';
import { createRoom } from './team-room.ts';

test('a room that couldn’t be created isn’t mistaken for an earlier one with the same automatic name', async () => {
  const earlier = { id: 'room_1', room_name: '排位冲分来队友', owner_id: 1, guild_id: '1' };
  const answer = { code: 0, data: [earlier] };
  vi.stubGlobal('fetch', async ({ method }: Request) =>
    method === 'GET' ? Response.json(answer) : Response.json({}, { status: 502 }),
  );
  onTestFinished(() => void vi.unstubAllGlobals());
  setUser({ id: 1, nickname: '夜航船' });
  queryClient.setQueryData(getApiRoomsQueryKey(), answer);
  const { room_name, guild_id } = earlier;
  await expect(createRoom({ room_name, guild_id })).rejects.toMatchObject({ status: 502 });
});
