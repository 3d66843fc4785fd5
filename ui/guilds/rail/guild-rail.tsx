import { useEffect } from 'react';
import { CompassIcon } from '../../kit/display/icons.ts';
import { useRoute, useRouter } from '../../kit/router.ts';
import { desktop } from '../../service/desktop.ts';
import { guildPath } from '../../service/guild/channel-path.ts';
import { queryClient } from '../../service/query-client.ts';
import { toast } from '../../service/window/toast-store.ts';
import { adSlotQuery, SIDEBAR_AD_SLOT } from '../page/advertisement-slot.tsx';
import { RailAdd } from './rail-add.tsx';
import { RailEntry, RailLine } from './rail-entry.tsx';
import { RailFeatures } from './rail-features.tsx';
import { RailGuilds } from './rail-guilds.tsx';
import { RailPersonal } from './rail-personal.tsx';

/** The destination of a rail navigation; the layout covers the page area until it completes. */
export interface ContentTransitionTarget {
  kind: 'discover' | 'accelerator' | 'guild';
  /** Set when `kind` is "guild". */
  guildId?: string;
}

interface GuildRailProps {
  /** Called just before the rail navigates. */
  onContentTransitionStart: (target: ContentTransitionTarget) => void;
  /** Called with the same target when that navigation didn't take place. */
  onContentTransitionEnd: (target: ContentTransitionTarget) => void;
}

/** The navigation bar at the window's left edge: the discover page, the user's guilds and the personal entries. */
export function GuildRail({ onContentTransitionStart, onContentTransitionEnd }: GuildRailProps) {
  const router = useRouter();
  const { path, values } = useRoute();
  const inGuild = path.startsWith('/channels/');

  useEffect(() => {
    router.prefetch('/discover');
    router.prefetch('/accelerator');
    // Prefetch the advertisement: loading after the channels, it would push them down.
    void queryClient.prefetchQuery(adSlotQuery(SIDEBAR_AD_SLOT));
  }, [router]);

  const go = async (address: string, target: ContentTransitionTarget) => {
    onContentTransitionStart(target);
    if (!(await router.push(address))) onContentTransitionEnd(target);
  };
  const openGuild = (guildId: string) => go(guildPath(guildId), { kind: 'guild', guildId });
  const openAccelerator = () => {
    if (path !== '/accelerator') void go('/accelerator', { kind: 'accelerator' });
    if (!desktop.accelerator) toast('info', '请下载 Zovo 客户端使用加速功能');
  };

  return (
    <nav className="flex w-15 shrink-0 flex-col bg-rail pt-0.75 pb-2.25">
      <RailEntry
        label="发现"
        selected={!inGuild}
        onClick={() => path !== '/discover' && go('/discover', { kind: 'discover' })}
      >
        <CompassIcon className={inGuild ? '' : 'text-accent'} />
      </RailEntry>
      <RailLine />
      <RailGuilds selected={inGuild ? values.guildId : undefined} onOpen={openGuild} />
      <RailAdd onCreated={openGuild} />
      <div className="grow" />
      <RailLine />
      <RailFeatures path={path} onOpenAccelerator={openAccelerator} />
      <RailPersonal />
    </nav>
  );
}
