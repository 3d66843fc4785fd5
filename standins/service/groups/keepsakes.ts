// Users' stored media: their own stickers and the recordings of their voice channels.
import { group, Refusal } from '../api.ts';
import { paged, text, whole } from '../fields.ts';
import type { User } from '../world.ts';

/**
 * Keeps stickers and recording entries in two arrays inside the group's closure, shared by its
 * handlers. Lookups compare the owner as well as the id, so another user's entry is answered as
 * not existing. New entries go to the front, which puts the newest first in the lists. A recording
 * starts with a null ended_at and counts as running in its channel until the stop call fills that
 * in.
 */
interface Recording {
  id: number;
  user: User;
  guild_id: string;
  channel_id: string;
  channel_name: string;
  started_at: string;
  ended_at: string | null;
}

export default group((api, world) => {
  const stickers: { id: number; user: User; image_url: string; name: string }[] = [];
  const recordings: Recording[] = [];

  api.get('/api/stickers', ({ user }) =>
    stickers.filter((one) => one.user === user).map(({ id, image_url, name }) => ({ id, image_url, name })),
  );

  api.post('/api/stickers', ({ user, body }) => {
    const image_url = text(body.image_url);
    if (!image_url) throw new Refusal('请选择图片');
    const sticker = { id: world.nextId(), image_url, name: text(body.name) };
    // The stored copy carries the owner for later lookups; the answer goes out without the user
    // object.
    stickers.unshift({ ...sticker, user });
    return sticker;
  });

  api.delete('/api/stickers/{id}', ({ user, path }) => {
    const place = stickers.findIndex((one) => one.user === user && one.id === whole(path.id));
    if (place < 0) throw new Refusal('表情不存在', { status: 404 });
    stickers.splice(place, 1);
  });

  const view = ({ user, ...recording }: Recording) => recording;

  const recordingOf = (user: User, id: string): Recording => {
    const found = recordings.find((one) => one.user === user && one.id === whole(id));
    if (!found) throw new Refusal('录音不存在', { status: 404 });
    return found;
  };

  api.get('/api/recordings', ({ user, query }) =>
    paged(recordings.filter((one) => one.user === user).map(view), query),
  );

  api.post('/api/recordings', ({ user, body }) => {
    const [guild_id, channel_id, channel_name] = [text(body.guild_id), text(body.channel_id), text(body.channel_name)];
    if (!channel_id) throw new Refusal('请先加入语音频道');
    // The test looks at everyone's recordings, so a channel has one running recording at most,
    // whoever started it.
    if (recordings.some((one) => one.channel_id === channel_id && !one.ended_at)) throw new Refusal('该频道正在录音');
    const started_at = new Date().toISOString();
    const recording = { id: world.nextId(), user, guild_id, channel_id, channel_name, started_at, ended_at: null };
    recordings.unshift(recording);
    return view(recording);
  });

  api.get('/api/recordings/{id}', ({ user, path }) => view(recordingOf(user, path.id)));

  api.put('/api/recordings/{id}/stop', ({ user, path }) => {
    // `??=` keeps the first stop time when stop is called again.
    recordingOf(user, path.id).ended_at ??= new Date().toISOString();
  });

  api.delete('/api/recordings/{id}', ({ user, path }) => {
    // `recordingOf` throws for an unknown id before `splice` runs; otherwise an index of -1 would
    // remove the last entry.
    recordings.splice(recordings.indexOf(recordingOf(user, path.id)), 1);
  });
});
