import { PlainView } from '../kit/display/plain-view.tsx';
import type { Guild } from '../service/guild/guild.ts';

export interface CommunityHomeProps {
  guild: Guild;
  /** Stores the cropped picture; it fails when that wasn't possible. Only for those who may. */
  onEditCover?: (file: File) => Promise<void>;
  canManageContent: boolean;
}

export function CommunityHome(_: CommunityHomeProps) {
  return <PlainView title="社区主页" />;
}
