import { PlainView } from '../kit/display/plain-view.tsx';

export interface UniversityTeamsSectionProps {
  guildId: string;
}

export function UniversityTeamsSection(_: UniversityTeamsSectionProps) {
  return <PlainView title="本校组队" />;
}
