// The service side of the voice cloud: signalling rooms in which pages connect, and then talk peer to peer.
import type { WebSocket } from 'ws';
import { channelToRoomId, hashToRoomId } from '../../ui/voice/rtc/formats.ts';
import { group } from '../service/api.ts';
import { text } from '../service/fields.ts';
import { readToken } from '../service/tokens.ts';
import { type FromPage, type Other, PATH, type ToPage } from './protocol.ts';
import { residentsOf } from './residents.ts';

interface Guest extends Other {
  roomId: number;
  /** Undefined for a simulated user. */
  socket?: WebSocket;
}

/** The cloud's codes for a signature that isn't the user's, and for an expired one. */
const INVALID = 70052;
const EXPIRED = 70001;
const REMOVAL_DELAY = 200;

export default group((api, world, sockets) => {
  const guests = new Map<number, Guest>();
  /** Users behind a firewall. */
  const blocked = new Set<string>();
  let lastId = 0;

  const tell = ({ socket }: Pick<Guest, 'socket'>, message: ToPage) => socket?.send(JSON.stringify(message));
  const othersOf = (guest: Guest) =>
    [...guests.values()].filter((one) => one.roomId === guest.roomId && one.id !== guest.id);
  const plain = ({ id, userId, published, played }: Guest): Other => ({ id, userId, published, played });

  const leave = (guest: Guest) => {
    if (guests.delete(guest.id)) for (const other of othersOf(guest)) tell(other, { kind: 'left', id: guest.id });
  };

  const remove = (guest: Guest) => {
    if (!guests.has(guest.id)) return;
    leave(guest);
    tell(guest, { kind: 'kicked', reason: 'banned' });
  };

  const publish = (guest: Guest, published: Other['published']) => {
    guest.published = published;
    for (const other of othersOf(guest)) tell(other, { kind: 'published', id: guest.id, published });
  };

  /** Syncs a room's simulated users with the service's member list, except those that a page has signed in as. */
  const playResidents = (roomId: number) => {
    const residents = residentsOf(world, roomId);
    const inRoom = [...guests.values()].filter((one) => one.roomId === roomId);
    for (const guest of inRoom) {
      if (guest.played && !residents.some(({ userId }) => userId === guest.userId)) leave(guest);
    }
    for (const resident of residents) {
      const known = inRoom.find(({ userId }) => userId === resident.userId);
      if (known?.played && known.published.audio !== resident.published.audio) publish(known, resident.published);
      if (known) continue;
      const guest: Guest = { ...resident, id: ++lastId, roomId };
      guests.set(guest.id, guest);
      for (const other of othersOf(guest)) tell(other, { kind: 'entered', other: plain(guest) });
    }
  };

  world.push.on('group-message', ({ data }) => {
    if (data.msg_type !== 'voice.members_update' && data.msg_type !== 'voice.stage_state') return;
    const roomId = channelToRoomId(text(data.guild_id), text(data.channel_id));
    if ([...guests.values()].some((one) => one.roomId === roomId)) playResidents(roomId);
  });

  // A kicked user, or every user of a closed team-up room, is removed just after the room's chat event.
  world.push.on('group-message', ({ group: room, data }) => {
    if (data.msg_type !== 'room.member_kicked' && data.msg_type !== 'room.closed') return;
    const removed = [...guests.values()].filter(
      ({ roomId, userId }) =>
        roomId === hashToRoomId(room) && (data.msg_type === 'room.closed' || userId === String(data.user_id)),
    );
    setTimeout(() => removed.forEach(remove), REMOVAL_DELAY).unref();
  });

  const enter = (socket: WebSocket, { userId, userSig, roomId }: Extract<FromPage, { kind: 'enter' }>) => {
    if (blocked.has(userId)) return void socket.terminate();
    const claims = readToken(userSig);
    if (claims?.use !== 'signature' || String(claims.user_id) !== userId || claims.expired) {
      tell({ socket }, { kind: 'refused', extraCode: claims?.expired ? EXPIRED : INVALID });
      return undefined;
    }
    playResidents(roomId);
    const guest: Guest = { id: ++lastId, userId, roomId, published: { audio: false, screen: false }, socket };
    // The same user joins a second time: remove the first connection.
    for (const other of othersOf(guest).filter((one) => one.userId === userId)) {
      leave(other);
      tell(other, { kind: 'kicked', reason: 'kick' });
    }
    guests.set(guest.id, guest);
    const others = othersOf(guest);
    tell(guest, { kind: 'welcome', others: others.map(plain) });
    for (const other of others) tell(other, { kind: 'entered', other: plain(guest) });
    return guest;
  };

  sockets.on(PATH, (socket) => {
    let guest: Guest | undefined;
    socket.on('message', (data) => {
      const message = JSON.parse(String(data)) as FromPage;
      if (message.kind === 'enter') guest ??= enter(socket, message);
      if (!guest || !guests.has(guest.id)) return;
      if (message.kind === 'signal') {
        const to = guests.get(message.to);
        if (to) tell(to, { kind: 'signal', from: guest.id, signal: message.signal });
      }
      if (message.kind === 'publish') publish(guest, message.published);
      if (message.kind === 'command') {
        const { cmdId, text } = message;
        for (const other of othersOf(guest)) tell(other, { kind: 'command', userId: guest.userId, cmdId, text });
      }
    });
    socket.on('close', () => guest && leave(guest));
  });

  /**
   * `{ who, happens }`: a user's socket is "cut" (the SDK repairs it), "blocked" until "unblocked", their credentials
   * are "expired", their share breaks off with "share-timeout", or they are "kicked".
   */
  api.open.post('/standin/voice', ({ body }) => {
    if (body.happens === 'blocked') blocked.add(text(body.who));
    if (body.happens === 'unblocked') blocked.delete(text(body.who));
    for (const guest of [...guests.values()].filter(({ userId }) => userId === text(body.who))) {
      if (body.happens === 'cut' || body.happens === 'blocked') guest.socket?.terminate();
      if (body.happens === 'expired') tell(guest, { kind: 'expired' });
      if (body.happens === 'share-timeout') tell(guest, { kind: 'share-timeout' });
      if (body.happens === 'kicked') remove(guest);
    }
  });
});
