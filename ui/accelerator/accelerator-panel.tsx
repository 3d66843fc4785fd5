/*
 * Builds the accelerator screen from two stores that live as long as one mount: the game selection
 * and the session, which is given that selection. `AcceleratorPanel` creates and closes the pair,
 * and `Panel` draws it. `Panel` subscribes to both stores for the artwork, the title and the
 * active look, and hands the stores themselves on to the controls, which act on them directly. The
 * lane and the paid sessions belong to the module instead, so they outlast an unmount.
 */
import { useLayoutEffect, useState } from 'react';
import { Picture } from '../kit/display/picture.tsx';
import { serialLane, systemClock } from '../kit/flow.ts';
import { trimmedText } from '../kit/record.ts';
import { useStore } from '../kit/store.ts';
import { desktop } from '../service/desktop.ts';
import { cdnUrl } from '../service/pictures/cdn-url.ts';
import { toast } from '../service/window/toast-store.ts';
import { acceleratorService as service } from './accelerator-service.ts';
import { createGameSelection, type GameSelection } from './games/game-selection.ts';
import { GameShelf } from './games/game-shelf.tsx';
import { LaunchButton } from './games/launch-button.tsx';
import { RegionBar } from './nodes/region-bar.tsx';
import { AcceleratorSession, displayedStatus, isActive } from './session/accelerator-session.ts';
import { ErrorLine } from './session/error-line.tsx';
import { createPaidSessions } from './session/paid-sessions.ts';
import { PaidTime } from './session/paid-time.tsx';
import { ProbePanel } from './session/probe-panel.tsx';
import { StartStopButton } from './session/start-stop-button.tsx';
import './accelerator.css';

/**
 * Created once per module load, so a session made by a remount shares this lane and the paid
 * sessions with the one it replaces. A lane per mount would leave the two sessions' work unordered
 * against each other.
 */
const lane = serialLane();
const sessions = createPaidSessions(service);
// After a reload no page would know the session of a start that was under way.
window.addEventListener('pagehide', sessions.settleOpen);

/**
 * Kept together in one state value, so a render can't combine the selection of one mount with the
 * session of another.
 */
interface Opening {
  selection: GameSelection;
  session: AcceleratorSession;
}

export function AcceleratorPanel() {
  const [opening, setOpening] = useState<Opening>();
  // The pair needs a cleanup, so it is created in an effect and not during render. The first
  // render therefore returns undefined; the state set in a layout effect is rendered before the
  // browser paints, so that empty pass isn't visible.
  useLayoutEffect(() => {
    // Installed games are optional. Without a scanner the optional chain gives undefined, and a
    // rejected lookup gives an empty list. Either way the promise resolves, which matters because
    // the selection awaits it together with the service's list and would fail both.
    const selection = createGameSelection(service, async () => desktop.gameScanner?.getCached().catch(() => []) ?? []);
    const isWindows = /windows/i.test(navigator.userAgent);
    const session = new AcceleratorSession({
      bridge: desktop.accelerator,
      isWindows,
      service,
      sessions,
      selection,
      clock: systemClock,
      toast,
      lane,
    });
    // Not awaited, because a failed load is reported through the selection's `list` state and not
    // by a rejection.
    void selection.loadAcceleratorGames();
    setOpening({ selection, session });
    // Closing the selection ends its turns, so a list or region response that arrives after the
    // unmount is dropped.
    return () => {
      session.close();
      selection.close();
    };
  }, []);
  return opening && <Panel {...opening} />;
}

function Panel({ selection, session }: Opening) {
  const { game, region } = useStore(selection);
  // Derived from the session's state and the selected game together, so selecting another game can
  // change the displayed status although the session hasn't changed.
  const status = useStore(session, (state) => displayedStatus(state, game));
  // Taken from the session alone, unlike `status`, so the shelf can go on marking the running game
  // while a different one is selected.
  const runningGame = useStore(session, (state) => (state.status === 'running' ? state.game : undefined));
  const active = isActive(status);

  return (
    <div className="flex h-full flex-col overflow-y-auto">
      <section className="relative isolate m-6 mb-5 flex shrink-0 grow flex-col justify-between gap-6 overflow-hidden rounded-l bg-panel p-6">
        <Picture
          src={cdnUrl(trimmedText(game?.cover_url))}
          fallback={null}
          className="absolute inset-0 -z-1 size-full mask-l-from-25% mask-l-to-95% object-cover opacity-0 transition-opacity duration-300 data-[loaded=true]:opacity-60"
        />
        <div
          className={`absolute inset-0 -z-1 bg-radial-[70%_110%_at_12%_100%] from-accent/30 to-transparent transition-opacity duration-500 ${active ? '' : 'opacity-0'} ${status === 'starting' ? 'animate-pulse' : ''}`}
        />
        <div className="flex justify-end">
          <PaidTime session={session} />
        </div>
        <div className="flex items-end justify-between gap-8">
          <div className="min-w-0 pl-2">
            <header className="mb-7 flex items-center gap-4">
              <div
                className={`size-19 shrink-0 overflow-hidden rounded-l bg-raised outline-2 outline-offset-2 transition-[outline-color] ${active ? 'outline-accent' : 'outline-transparent'}`}
              >
                {game && (
                  <Picture
                    src={cdnUrl(trimmedText(game.icon_url))}
                    fallback="/images/logo.webp"
                    className="size-full object-cover"
                  />
                )}
              </div>
              <div className="min-w-0">
                <h1 className="mb-2 truncate text-hero font-semibold">{game?.name ?? '选择游戏'}</h1>
                <LaunchButton game={game} />
              </div>
            </header>
            <div className="grid gap-2">
              <StartStopButton session={session} status={status} canStart={Boolean(region)} />
              <ErrorLine session={session} />
            </div>
          </div>
          <div className="w-115 shrink-0 rounded-m bg-window/85">
            <RegionBar selection={selection} session={session} />
            <ProbePanel session={session} active={active} />
          </div>
        </div>
      </section>
      <GameShelf selection={selection} starting={status === 'starting'} runningGame={runningGame} />
      <footer className="flex h-10 shrink-0 items-start justify-center text-hint text-faint">
        <div className="flex items-center gap-3">
          <span className="h-px w-8 bg-hover" />
          加速器技术支持
          <span className="h-px w-8 bg-hover" />
          <Picture src="/images/accelerator/icon-pp.svg" alt="加速服务商" className="h-5" />
        </div>
      </footer>
    </div>
  );
}
