import type { User, World } from './world.ts';

export interface Notice {
  title: string;
  content: string;
  image_url?: string;
  action_text?: string;
  link_url?: string;
  zovo_url?: string;
}

/** Sends a card of the system account to a user's chat. */
export function notify(world: World, user: User, notice: Notice): void {
  const data = { msg_type: 'system.notification', notification_id: world.nextId(), image_url: '', action_text: '' };
  world.push.emit('notice', { to: user.id, data: { ...data, link_url: '', zovo_url: '', ...notice } });
}
