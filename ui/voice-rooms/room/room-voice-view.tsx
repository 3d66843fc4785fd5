import { PlainView } from '../../kit/display/plain-view.tsx';

export interface RoomVoiceViewProps {
  roomId: string;
  guildId: string;
  guildName: string;
  onOpenEnergySupply: () => void;
}

export function RoomVoiceView(_: RoomVoiceViewProps) {
  return <PlainView title="开黑房" />;
}
