import type { ReactNode } from 'react';
import { EmptyState } from '../../kit/display/empty-state.tsx';
import { MicOffIcon, SpeakerIcon, UsersIcon } from '../../kit/display/icons.ts';

interface EmptyVoiceChannelProps {
  hostMode: boolean;
  /** Above 0, the channel has members whose list hasn't loaded yet. */
  count: number;
  seatButton: ReactNode;
}

/** Shown instead of the grid when there are no tiles. */
export function EmptyVoiceChannel({ hostMode, count, seatButton }: EmptyVoiceChannelProps) {
  const state = hostMode
    ? { icon: <MicOffIcon />, title: '当前没有人上麦', hint: '主持人模式下，成员需要上麦后才能发言。' }
    : count > 0
      ? { icon: <UsersIcon />, title: '正在同步语音成员', hint: '成员信息同步后会显示头像和昵称' }
      : { icon: <SpeakerIcon />, title: '当前无人在线', hint: '加入语音频道，开始聊天' };
  return (
    <EmptyState {...state} className="h-full">
      {seatButton}
    </EmptyState>
  );
}
