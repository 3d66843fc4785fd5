/*
 * Renders the hall as a plain view under a fixed title, so the output is the same for every guild,
 * game and kind of community.
 */
import { PlainView } from '../kit/display/plain-view.tsx';
import type { EnterRoom } from '../service/room/team-room.ts';

export interface RecruitHallProps {
  guildId: string;
  /** The game that the guild is about. */
  gameId?: number;
  isOfficialCommunity: boolean;
  isUniversityCommunity: boolean;
  onJoinRoom: EnterRoom;
  onOpenEnergySupply: () => void;
}

export function RecruitHall(_: RecruitHallProps) {
  return <PlainView title="招募大厅" />;
}
