import { useEffect, useRef } from 'react';
import { classes } from '../../kit/classes.ts';
import { useStore } from '../../kit/store.ts';
import { useClientOperationsConfig } from '../../service/runtime-config.ts';
import { ChatInputArea, type ChatInputAreaHandle } from '../composer/chat-input-area.tsx';
import { uploadInlineImage } from '../composer/upload-inline-image.ts';
import { replyTarget } from '../messages/message-summary.ts';
import type { GroupChat } from './group-chat.ts';

const ROLE_REFUSAL = '你的身份组无法在该频道发言';

/** Whether the service has made all guild channels read-only. */
export const useCommunityReadOnly = (): boolean => useClientOperationsConfig().isEnabled('community_read_only', false);

interface ChannelComposerProps {
  chat: GroupChat;
  channelName: string;
  /** Whether the user's roles allow sending messages here. */
  canSendMessages?: boolean;
  className?: string;
}

/** A channel's composer. A separate component, so that typing doesn't re-render the message rows. */
export function ChannelComposer({ chat, channelName, canSendMessages = true, className }: ChannelComposerProps) {
  const draft = useStore(chat.draft);
  const reply = useStore(chat.reply);
  const loading = useStore(chat.log, (log) => log.loading);
  const readOnly = useCommunityReadOnly();
  const allowed = canSendMessages && !readOnly;
  const field = useRef<ChatInputAreaHandle>(null);
  useEffect(() => {
    if (reply) field.current?.focus();
  }, [reply]);

  return (
    <div className={classes('flex min-h-0 flex-col px-5 pt-3 pb-5', className)}>
      <ChatInputArea
        ref={field}
        conversationId={chat.log.conversationId}
        deferEditor={loading}
        value={draft}
        onChange={chat.draft.set}
        onSend={allowed ? chat.sendText : () => chat.log.say(ROLE_REFUSAL)}
        placeholder={`给 ${channelName} 发消息`}
        disabled={!allowed}
        disabledText={readOnly ? '社区暂时处于只读状态' : ROLE_REFUSAL}
        replyTo={reply && replyTarget(reply)}
        onCancelReply={() => chat.reply.set(undefined)}
        onImageUpload={uploadInlineImage}
        onImageSelect={chat.sendImage}
        onFileSelect={chat.sendFile}
      />
    </div>
  );
}
