/** What operators tell everybody at the top of the client. */
import { type ClientOperationsConfig, getRuntimeText } from '../../service/runtime-config.ts';

export interface ClientNotice {
  /** Dismissed once, a notice stays away until it has another version. */
  version: string;
  title: string;
  content: string;
  level: 'info' | 'warning' | 'critical';
  dismissible: boolean;
}

/** The notice of this moment, if there is one. */
export function clientNotice(
  { section, revision }: Pick<ClientOperationsConfig, 'section' | 'revision'>,
  now: number,
): ClientNotice | undefined {
  const { enabled, version, title, content, level, dismissible, starts_at, ends_at } = section('client_notice');
  const text = getRuntimeText(content, '');
  // A bound that is missing or can't be read is none: every comparison with it fails.
  const [start, end] = [starts_at, ends_at].map((bound) => Date.parse(String(bound)));
  if (enabled !== true || !text || now < Number(start) || now >= Number(end)) return undefined;
  return {
    version: getRuntimeText(version, revision),
    title: getRuntimeText(title, '平台公告'),
    content: text,
    level: level === 'warning' || level === 'critical' ? level : 'info',
    dismissible: dismissible !== false,
  };
}
