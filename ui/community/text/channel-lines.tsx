// The rows of a text channel that aren't messages: the welcome line and date separators.
import type { ChatMessage } from '../../messaging/formats/chat-message.ts';

export function ChannelWelcomeLine({ channelName }: { channelName: string }) {
  const name = channelName.trim() || '综合';
  return (
    <p className="px-5 pt-5 pb-4 wrap-anywhere text-faint">
      {name.endsWith('频道') ? `欢迎来到 #${name}的开头。` : `欢迎来到 #${name} 频道的开头。`}
    </p>
  );
}

/** A date separator aligns with the message text; the first one sits close to the welcome line. */
export const dayLine = ({ type, content }: ChatMessage) =>
  type === 'date' && <p className="pt-5.5 pl-19.5 text-hint text-faint in-[[data-key=start]+li]:pt-0">{content}</p>;
