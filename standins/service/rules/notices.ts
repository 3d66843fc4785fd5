import type { User, World } from '../world.ts';

interface Notice {
  title: string;
  content: string;
  image_url?: string;
  action_text?: string;
  link_url?: string;
  zovo_url?: string;
}

/** Clients drop a notice without an image, so this one is the placeholder. */
const NO_PICTURE = '/images/chat/icons/icon-system-message.svg';

/** Sends a card of the system account to a user's chat. */
export function notify(world: World, user: User, notice: Notice): void {
  const data = {
    msg_type: 'system.notification',
    notification_id: world.nextId(),
    image_url: NO_PICTURE,
    action_text: '',
  };
  world.push.emit('notice', { to: user.id, data: { ...data, link_url: '', zovo_url: '', ...notice } });
}
