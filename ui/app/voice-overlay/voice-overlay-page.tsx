import { memo, useEffect, useState, useSyncExternalStore } from 'react';
import type { VoiceOverlayData, VoiceOverlayMember } from '../../../bridge/payloads.ts';
import { MicOffIcon } from '../../kit/icons.ts';
import { desktop } from '../../service/desktop.ts';
import { useTransparentPage } from '../transparent-page.ts';
import { shownMembers } from './shown-members.ts';
import { StillAvatar } from './still-avatar.tsx';

const ROW = 26;
const GAP = 4;

const followHeight = (listener: () => void) => {
  addEventListener('resize', listener);
  return () => removeEventListener('resize', listener);
};

/** The window over a game. Nothing in it moves by itself, and only the row that changes is drawn again. */
export default function VoiceOverlayPage() {
  const [data, setData] = useState<VoiceOverlayData>();
  const room = useSyncExternalStore(followHeight, () => Math.floor((innerHeight + GAP) / (ROW + GAP)));
  useTransparentPage();
  useEffect(() => {
    const stop = desktop.voiceOverlay?.onUpdate(setData);
    desktop.voiceOverlay?.ready();
    return stop;
  }, []);

  if (!data) return null;
  return (
    <main
      className={`flex h-full flex-col items-end gap-1 pr-1 ${data.editMode ? 'rounded-m bg-black/40 [app-region:drag]' : ''}`}
    >
      {shownMembers(data, room).map((member) => (
        <Member key={member.id} {...member} />
      ))}
      {data.editMode && (
        <p className="absolute inset-0 flex items-end justify-center rounded-m border-2 border-dashed border-accent p-2 text-center text-hint text-white">
          拖动调整位置
          <br />
          拖拽上下边缘调整高度
        </p>
      )}
    </main>
  );
}

const Member = memo(({ name, avatar, isSpeaking, isMuted }: VoiceOverlayMember) => (
  <div
    className={`flex h-6.5 max-w-full shrink-0 flex-row-reverse items-center gap-1.5 rounded-full pr-0.75 pl-2.5 text-hint ${isSpeaking ? 'bg-black/80 text-success' : 'bg-black/60 text-text'}`}
  >
    <span className={`rounded-full ${isSpeaking ? 'outline-2 outline-success' : ''}`}>
      <StillAvatar src={avatar} />
    </span>
    <span className="truncate">{name}</span>
    {isMuted && <MicOffIcon className="-ml-1 size-4 rounded-full bg-danger p-0.5 text-white" strokeWidth={2.2} />}
  </div>
));
