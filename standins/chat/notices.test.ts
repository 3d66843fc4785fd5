/*
 * Passes a notice without a picture from the service's `notify` to the client's own parser, which
 * must still return its title.
 */
import { once } from 'node:events';
import { describe, expect, test } from 'vitest';
import { parseSystemNotificationPayload } from '../../ui/messaging/formats/system-notice.ts';
import { notify } from '../service/rules/notices.ts';
import { type User, World } from '../service/world.ts';

describe('the stand-in’s notices', () => {
  test('a notice without its own picture is still shown by the client', async () => {
    const world = new World();
    // Listens before `notify` runs, since an event emitted earlier would be missed.
    const sent = once(world.push, 'notice');
    notify(world, { id: 1 } as User, { title: '悬赏通知', content: '有新的报名。' });
    const [{ data }] = await sent;
    expect(parseSystemNotificationPayload(data)).toMatchObject({ title: '悬赏通知' });
  });
});
