import { type MouseEvent, useState } from 'react';
import { useStable } from '../../kit/hooks/use-stable.ts';
import type { Anchor } from '../../kit/layers/place.ts';
import type { ReportReasonModalProps } from '../../messaging/people/report-reason-modal.tsx';
import { type MeetingPlace, usePersonActions } from '../../messaging/people/use-person-actions.tsx';
import type { TileParticipant } from './participant-status.ts';
import { VoiceParticipantMenu } from './voice-participant-menu.tsx';

/** Which of the optional items a menu has. */
export interface MenuShape {
  isSelf: boolean;
  canAddFriend: boolean;
  canKick: boolean;
}

interface ParticipantMenuOptions {
  place: MeetingPlace;
  /** The participant's name is added to this context. */
  reportContext: ReportReasonModalProps['context'];
  height: (shape: MenuShape) => number;
  /** The log prefix for a failed friend check; if omitted, nothing is logged. */
  checkFailed?: string;
  /** Set only for a room's owner. */
  onKick?: (userId: string) => void;
}

/** At the pointer, or below the button if it was activated by keyboard. */
function anchorOf({ type, detail, clientX: x, clientY: y, currentTarget }: MouseEvent): Anchor {
  return type === 'click' && detail === 0 ? currentTarget.getBoundingClientRect() : { x, y };
}

/** The participant menu of a voice view, with the profile and the report dialog. Render `layers` once. */
export function useParticipantMenu({ place, reportContext, height, checkFailed, onKick }: ParticipantMenuOptions) {
  const people = usePersonActions({ checkFailed });
  const [target, setTarget] = useState<{ participant: TileParticipant; anchor: Anchor }>();

  const open = useStable((participant: TileParticipant, event: MouseEvent) => {
    event.preventDefault();
    setTarget({ participant, anchor: anchorOf(event) });
    void people.checkFriend(participant.id);
  });

  const menuOf = ({ participant: { id, uid, name, avatar, background }, anchor }: NonNullable<typeof target>) => {
    const about = people.about({ id, uid, name, avatar, cover: background }, place);
    const { isSelf } = about;
    const kick = onKick && !isSelf ? () => onKick(id) : undefined;
    return (
      <VoiceParticipantMenu
        {...about}
        anchor={anchor}
        height={height({ isSelf, canAddFriend: about.onAddFriend !== undefined, canKick: kick !== undefined })}
        userId={id}
        onKick={kick}
        onReport={() => people.report({ id, name }, reportContext)}
        onClose={() => setTarget(undefined)}
      />
    );
  };

  const layers = (
    <>
      {target && menuOf(target)}
      {people.dialogs}
    </>
  );
  return { open, layers };
}
