/*
 * Fills a channel that has no messages, either with a plain notice or with a grid of onboarding
 * cards. One constant table drives both the cards and the type of the callbacks, so each card
 * finds its handler by the action name in its entry.
 */
import { Button } from '../../kit/controls/button.tsx';
import { EmptyState } from '../../kit/display/empty-state.tsx';
import { ChatsIcon } from '../../kit/display/icons.ts';
import { Picture } from '../../kit/display/picture.tsx';

/**
 * `as const` keeps the action names as literal types, from which EmptyStateActions is built.
 * Renaming an action here therefore changes the property that callers must pass.
 */
const CHANNEL_ONBOARDING_CARDS = [
  {
    key: 'create-channel',
    icon: '/images/channel/chat-empty-create-channel.png',
    title: '创建频道',
    subtitle: '专属开黑空间',
    button: '开始创建',
    action: 'onCreateChannel',
  },
  {
    key: 'invite-friend',
    icon: '/images/channel/chat-empty-invite-friend.png',
    title: '邀请队友',
    subtitle: '一起进入语音',
    button: '复制邀请',
    action: 'onInviteFriend',
  },
  {
    key: 'energy-supply',
    icon: '/images/channel/chat-empty-energy-supply.png',
    title: '能量补给',
    subtitle: '领取加速能量',
    button: '去领取',
    action: 'onOpenEnergySupply',
  },
] as const;

/**
 * Each action is optional: a card whose callback is absent is still drawn, but its button is
 * disabled.
 */
export type EmptyStateActions = Partial<Record<(typeof CHANNEL_ONBOARDING_CARDS)[number]['action'], () => void>>;

interface ChannelEmptyStateProps {
  actions: EmptyStateActions;
  /**
   * Only changes the hint of the plain notice; the onboarding cards ignore it.
   */
  canSendMessages: boolean;
  /** Shows the owner's onboarding steps instead of the plain notice. */
  showServerOnboarding: boolean;
}

export function ChannelEmptyState({ actions, canSendMessages, showServerOnboarding }: ChannelEmptyStateProps) {
  if (!showServerOnboarding) {
    return (
      <EmptyState
        icon={<ChatsIcon />}
        title="这里还没有消息"
        hint={canSendMessages ? '发送第一条消息吧' : '当前频道暂不支持发言'}
        className="h-3/4 min-h-55"
      />
    );
  }
  // The cards take their order from the table, and the three columns match its three entries. A
  // fourth entry would start a second row.
  return (
    <section className="flex min-h-3/4 flex-col items-center justify-center px-5 text-center">
      <h2 className="text-hero font-bold">开黑从这里开始</h2>
      <p className="mt-2 text-muted">创建房间，邀请队友，开始你的第一局。</p>
      <ul className="mt-7 grid w-full max-w-140 grid-cols-3 gap-3">
        {CHANNEL_ONBOARDING_CARDS.map(({ key, icon, title, subtitle, button, action }) => (
          <li key={key} className="flex h-40.5 flex-col items-center rounded-m bg-raised p-4">
            <Picture src={icon} className="size-9.5" />
            <h3 className="mt-2 font-semibold">{title}</h3>
            <p className="text-hint text-faint">{subtitle}</p>
            <Button size="s" disabled={!actions[action]} onClick={() => actions[action]?.()} className="mt-auto w-full">
              {button}
            </Button>
          </li>
        ))}
      </ul>
    </section>
  );
}
