/*
 * Shows a notice bar that fades and slides in and out. Visibility becomes a list of one or zero
 * items, which useLeaving turns into the bars to draw.
 */
import { Button } from '../../kit/controls/button.tsx';
import { CloseButton } from '../../kit/controls/close-button.tsx';
import { BellIcon } from '../../kit/display/icons.ts';
import { useLeaving } from '../../kit/layers/leaving.ts';

interface NotificationBarProps {
  visible: boolean;
  message: string;
  actionText?: string;
  /**
   * Has no effect without actionText, which decides whether the button is drawn.
   */
  onAction?: () => void;
  onClose: () => void;
}

/** A notice in one line above a conversation. */
export function NotificationBar({ visible, ...bar }: NotificationBarProps) {
  // The texts and callbacks travel inside the item, so a leaving bar is drawn from its item. The
  // 200 equals duration-200 in the class; change both together.
  return useLeaving(visible ? [{ id: 'bar', ...bar }] : [], 200).map(({ item, leaving }) => (
    <div
      key={item.id}
      inert={leaving}
      className={`flex h-11 items-center gap-2.5 rounded-m bg-raised pr-1.5 pl-4 text-note transition duration-200 starting:-translate-y-2.5 starting:opacity-0 ${leaving ? '-translate-y-2.5 opacity-0' : ''}`}
    >
      <BellIcon className="size-4.5 text-accent" />
      <span className="grow truncate">{item.message}</span>
      {item.actionText && (
        <Button look="ghost" size="s" onClick={item.onAction} className="text-accent">
          {item.actionText}
        </Button>
      )}
      <CloseButton onClick={item.onClose} />
    </div>
  ));
}
