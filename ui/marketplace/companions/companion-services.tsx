/*
 * Lets the visitor choose a game and a service for a booking and shows what each service costs. It
 * keeps no state: the lists and the current choice come in through `booking`, and a press sends
 * only the changed field to `onChange`, after which the parent has to pass a new `booking` for the
 * selection to move. If there are no games or no services, a line saying that booking is not
 * possible takes the place of the buttons.
 */
import type { BookingSelection, CompanionPerson } from '../../service/companion/companion-person.ts';
import { companionGameInfo } from '../../service/companion/service-games.ts';
import type { Game } from '../../service/game.ts';
import { ServiceGameIcon } from '../parts/service-game-icon.tsx';
import { type Booking, servicePrice } from './booking.ts';
import { CardVoiceIntro } from './card-voice-intro.tsx';
import { yuanText } from './person-marks.tsx';

interface CompanionServicesProps {
  person: CompanionPerson;
  booking: Booking;
  catalogue: readonly Game[];
  /**
   * Receives just the pressed field, `{ game }` or `{ service }`. The owner keeps the other one,
   * and must settle what becomes of the chosen service when the game changes.
   */
  onChange: (change: Partial<BookingSelection>) => void;
}

/**
 * Shared by the game and the service buttons. The selected look hangs on `aria-pressed`, so what
 * is seen and what a screen reader announces cannot drift apart. The transparent border reserves
 * its width, so a tile does not shift when selected.
 */
const TILE =
  'flex min-w-0 items-center gap-2.5 rounded-m border border-transparent bg-raised text-left transition-colors hover:bg-hover aria-pressed:border-accent aria-pressed:bg-accent-soft';

/** The companion's games, and the services of the chosen one with their prices. */
export function CompanionServices({ person, booking, catalogue, onChange }: CompanionServicesProps) {
  // `profile` may be absent; the description then falls back to a standing text, as it does for
  // one of blanks only.
  const { games, profile, services } = booking;
  return (
    <section className="grid grid-cols-1 gap-3">
      <div className="flex h-6.5 items-center gap-3">
        <h4 className="text-lead font-semibold">TA的服务</h4>
        <CardVoiceIntro inline src={person.voiceIntroUrl} initialDuration={person.voiceIntroDuration} />
      </div>
      {games.length === 0 ? (
        <p className="text-note text-muted">该陪玩尚未设置当前支持的游戏，暂时无法预约。</p>
      ) : (
        <fieldset
          aria-label="选择服务游戏"
          className="grid min-w-0 grid-cols-[repeat(auto-fill,minmax(144px,1fr))] gap-2.5"
        >
          {games.map((game) => (
            <button
              key={game}
              type="button"
              aria-pressed={game === booking.game}
              onClick={() => onChange({ game })}
              className={`${TILE} p-2`}
            >
              <ServiceGameIcon game={game} catalogue={catalogue} named={false} className="size-9" />
              <span className="min-w-0">
                <span className="block truncate text-note font-medium">{companionGameInfo(game, catalogue).name}</span>
                <span className="block text-hint text-muted">娱乐</span>
              </span>
            </button>
          ))}
        </fieldset>
      )}
      <p className="text-note wrap-anywhere whitespace-pre-wrap select-text">
        <span className="text-muted">技能介绍：</span>
        {profile?.description?.trim() || '暂未填写个人介绍。'}
      </p>
      <h4 className="mt-2 text-lead font-semibold">服务项目</h4>
      {services.length === 0 ? (
        <p className="text-note text-muted">该陪玩尚未设置服务项目，暂时无法预约。</p>
      ) : (
        <fieldset
          aria-label="选择服务内容"
          className="grid min-w-0 grid-cols-[repeat(auto-fill,minmax(190px,1fr))] gap-2.5"
        >
          {services.map((service) => {
            // The amount stays in cents until it is displayed: 2550 cents become 25.5, with no
            // padding to two decimals, and an amount that is not finite shows as a dash.
            const { cents, unit } = servicePrice(profile, service);
            return (
              <button
                key={service}
                type="button"
                aria-pressed={service === booking.service}
                onClick={() => onChange({ service })}
                className={`${TILE} h-11 justify-between px-3.5`}
              >
                <span className="truncate">{service}</span>
                <span className="shrink-0 text-hint text-muted">
                  <b className="mr-0.5 text-lead font-semibold text-text">{yuanText(cents / 100)}</b>元 / {unit}
                </span>
              </button>
            );
          })}
        </fieldset>
      )}
    </section>
  );
}
