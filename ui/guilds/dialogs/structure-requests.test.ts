// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest';
import { guildQuery } from '../../service/guild/guild-queries.ts';
import { queryClient } from '../../service/query-client.ts';
import { toSidebarChannel } from '../channel-tree.ts';
import { cloneChannel, createCategory, createChannel, updateCategory, updateChannel } from './structure-requests.ts';

/**
 * The channel and the category share the id 7 on purpose of no lookup: an update must find its
 * entry in the right list, or the other one would be renamed too.
 */
const channel = { id: '7', name: '闲聊', topic: '旧', type: 0 };
const category = { id: '7', name: '文字', description: '旧', children: [channel] };
/**
 * What a GET of the guild returns. Tests replace it to imitate a change on the server that the
 * cache doesn't know of.
 */
let stored: object;
let sent: object[];
let readable: boolean;
/** Carries out the next POST, whose answer is then lost. */
let lost: () => void;

// The cache is cleared and then filled with the guild, because the requests under test compare
// against the cached guild.
beforeEach(async () => {
  stored = { id: '1', name: '服', categories: [category] };
  sent = [];
  readable = true;
  vi.stubGlobal('fetch', async (request: Request) => {
    if (request.method === 'POST') {
      // The change is made first and the failure comes after it, as when the server did the work
      // but the connection broke.
      lost();
      throw new TypeError('Failed to fetch');
    }
    // Only PUT bodies are recorded. `readable` affects the remaining requests, the reads, so a
    // save still succeeds when it is false.
    if (request.method === 'PUT') sent.push(JSON.parse(await request.text()));
    else if (!readable) return Response.json({ code: 1 }, { status: 404 });
    return Response.json({ code: 0, data: request.method === 'GET' ? stored : null });
  });
  queryClient.clear();
  await queryClient.query(guildQuery('1'));
});

test.each([
  ['creating a channel', () => createChannel('1', { name: '闲聊', type: 0 })],
  ['cloning a channel', () => cloneChannel('1', '7', '闲聊')],
  ['creating a category', () => createCategory('1', { name: '文字' })],
])('%s succeeds although its answer is lost', async (_, create) => {
  // The copies have the same names as the originals and differ in their id. Finding 8 rather than
  // 7 shows that entries known before the request are ruled out.
  const before = stored;
  lost = () => {
    const [channelCopy, categoryCopy] = [channel, category].map((one) => ({ ...one, id: '8' }));
    stored = { ...before, top_channels: [channelCopy], categories: [category, categoryCopy] };
  };
  expect(await create()).toMatchObject({ id: '8' });
});

const kinds = [
  ['channel', (name: string, topic: string) => updateChannel('1', toSidebarChannel(channel), { name, topic }), 'topic'],
  [
    'category',
    (name: string, description: string) => updateCategory('1', category, { name, description }),
    'description',
  ],
] as const;

// Only the text differs from what the form showed, so the name in the request must come from the
// guild as read again, not from the form.
test.each(kinds)('saving a %s keeps the name that another manager has given it since', async (kind, save, text) => {
  const renamed = { ...channel, name: '别人起的' };
  stored = { id: '1', name: '服', categories: [{ ...category, name: '别人起的', children: [renamed] }] };
  await save(kind === 'channel' ? '闲聊' : '文字', '新');
  expect(sent).toEqual([{ name: '别人起的', [text]: '新' }]);
});

// With the read failing, the new name can reach the cache only through the save's own write. The
// expected pair also checks that the entry of the other kind keeps its name.
test.each(kinds)('a new name of a %s is shown although the guild can’t be read again', async (kind, save) => {
  readable = false;
  await save('新名', '旧');
  const [known] = queryClient.getQueryData(guildQuery('1').queryKey)?.categories ?? [];
  expect([known?.name, known?.children[0]?.name]).toEqual(kind === 'channel' ? ['文字', '新名'] : ['新名', '闲聊']);
});
