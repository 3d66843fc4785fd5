/*
 * Lists the voice channel's members in a transparent overlay window, as many as its height allows.
 * The desktop client pushes the data, and a window measurement supplies the number of rows. In
 * edit mode the whole area can be dragged, and grips at the top and bottom change the height.
 */
import { memo, useEffect, useState } from 'react';
import type { VoiceOverlayData, VoiceOverlayMember } from '../../../bridge/payloads.ts';
import { MicOffIcon } from '../../kit/display/icons.ts';
import { useWindowMeasure } from '../../kit/hooks/use-window-measure.ts';
import { desktop } from '../../service/desktop.ts';
import { UserAvatar } from '../../service/people/user-avatar.tsx';
import { useTransparentPage } from '../transparent-page.ts';
import { ResizeGrip } from './resize-grip.tsx';
import { shownMembers } from './shown-members.ts';

/**
 * In pixels; ROW must match the row's h-6.5 and GAP the list's gap-1, or the number of rows that
 * fit comes out wrong.
 */
const ROW = 26;
const GAP = 4;

/**
 * The last row needs no gap below it, so one is added to the height: 146 gives (146 + 4) / 30 = 5
 * rows, 145 only 4.
 */
const readRoom = () => Math.floor((innerHeight + GAP) / (ROW + GAP));

/** The in-game overlay. It has no animations, and only changed rows re-render. */
export default function VoiceOverlayPage() {
  const [data, setData] = useState<VoiceOverlayData>();
  const room = useWindowMeasure(readRoom);
  useTransparentPage();
  useEffect(() => {
    const stop = desktop.voiceOverlay?.onUpdate(setData);
    // Comes after the subscription, so that data sent in response isn't missed.
    desktop.voiceOverlay?.ready();
    return stop;
  }, []);

  if (!data) return null;
  return (
    <main
      className={`flex h-full flex-col items-end gap-1 pr-1 ${data.editMode ? 'rounded-m bg-black/40 outline-2 -outline-offset-2 outline-accent outline-dashed [app-region:drag]' : ''}`}
    >
      {shownMembers(data, room).map((member) => (
        <Member key={member.id} {...member} />
      ))}
      {data.editMode && (
        <>
          <p className="absolute inset-x-1 bottom-3 rounded-s bg-panel py-1 text-center text-hint text-text">
            拖动调整位置
            <br />
            拖拽上下边缘调整高度
          </p>
          <ResizeGrip edge="top" />
          <ResizeGrip edge="bottom" />
        </>
      )}
    </main>
  );
}

/**
 * The member is spread into separate props because memo compares them one by one: an equal member
 * in a new object still skips the render.
 */
const Member = memo(({ name, avatar, isSpeaking, isMuted }: VoiceOverlayMember) => (
  <div
    className={`flex h-6.5 max-w-full shrink-0 flex-row-reverse items-center gap-1.5 rounded-full pr-0.75 pl-2.5 text-hint ${isSpeaking ? 'bg-black/80 text-success' : 'bg-black/60 text-text'}`}
  >
    <UserAvatar avatar={avatar} className="size-5" imageClassName={isSpeaking ? 'outline-2 outline-success' : ''} />
    <span className="truncate">{name}</span>
    {isMuted && <MicOffIcon className="-ml-1 size-4 rounded-full bg-danger p-0.5 text-white" strokeWidth={2.2} />}
  </div>
));
