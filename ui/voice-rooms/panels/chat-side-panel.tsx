/*
 * Frames a voice chat in the shared side panel and supplies the notice for a chat without
 * messages. The panel only surrounds the children it is given; the caller owns the messages and
 * decides in `onClose` what closing does.
 */
import type { ReactNode } from 'react';
import { EmptyState } from '../../kit/display/empty-state.tsx';
import { ChatIcon, ChatsIcon } from '../../kit/display/icons.ts';
import { SidePanel } from './side-panel.tsx';

/** Holds the message list and the composer of a voice channel or room. */
export function ChatSidePanel({ onClose, children }: { onClose: () => void; children: ReactNode }) {
  return (
    <SidePanel title="聊天" icon={<ChatIcon />} className="w-106 bg-page" onClose={onClose}>
      {children}
    </SidePanel>
  );
}

export function EmptyVoiceChat() {
  return (
    <EmptyState
      icon={<ChatsIcon />}
      title="游戏记忆正式开始"
      hint="此聊天显示近30分钟的消息，管理员可查看至多72小时前"
      className="h-4/5"
    />
  );
}

export const compactInvites = () => ({ compactInvites: true });
