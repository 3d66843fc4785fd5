/** The operators' announcement at the top of the client. */
import { type ClientOperationsConfig, getRuntimeText } from '../../service/runtime-config.ts';

export interface ClientNotice {
  /** A dismissed notice stays hidden until its version changes. */
  version: string;
  title: string;
  content: string;
  level: 'info' | 'warning' | 'critical';
  dismissible: boolean;
}

/** The currently active notice, if any. */
export function clientNotice(
  { section, revision }: Pick<ClientOperationsConfig, 'section' | 'revision'>,
  now: number,
): ClientNotice | undefined {
  const { enabled, version, title, content, level, dismissible, starts_at, ends_at } = section('client_notice');
  const text = getRuntimeText(content, '');
  // A missing or invalid date parses to NaN; comparisons with NaN are false, so it sets no limit.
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
