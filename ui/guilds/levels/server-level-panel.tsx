/*
 * Shows a guild's level, its progress and the benefits of each level, and lets members spend
 * energy to raise it. The score from the parent is copied into local state, from which
 * boostProgress derives the level, so a boost shows before the guild is read again. Boosting goes
 * through one mutation: sendOnce sends the amount, success updates the score and reloads energy
 * and guild, and failure ends in a toast or a line in the panel. The button finds a running boost
 * by the shared mutation key, not by the panel's state.
 */
import { useIsMutating, useMutation, useQuery } from '@tanstack/react-query';
import { useEffect, useRef, useState } from 'react';
import { useSettled } from '../../kit/controls/behaviour/settled.ts';
import { Button } from '../../kit/controls/button.tsx';
import { CheckIcon, ShieldIcon } from '../../kit/display/icons.ts';
import { MessageLine } from '../../kit/display/message-line.tsx';
import { Picture } from '../../kit/display/picture.tsx';
import { ProgressBar } from '../../kit/display/progress-bar.tsx';
import { Tag } from '../../kit/display/tag.tsx';
import { Dialog } from '../../kit/layers/dialog.tsx';
import { useIsOpen } from '../../kit/layers/opening.tsx';
import { answerOf } from '../../service/client.ts';
import { refreshGuild } from '../../service/guild/guild-queries.ts';
import { SERVER_LEVEL_TIERS, type ServerLevelTier } from '../../service/guild/levels/server-level.ts';
import { postApiGuildsByIdLevelBoost } from '../../service/operations/guilds.ts';
import { energyAccountQuery, refreshEnergy } from '../../service/points/energy.ts';
import { getRuntimeStringList, useClientOperationsConfig } from '../../service/runtime-config.ts';
import { sendOnce, toastFailure, UnclearOutcome, useFailureText } from '../../service/send-once.ts';
import { toast } from '../../service/window/toast-store.ts';
import { boostPresets, boostProgress, DEFAULT_SERVER_LEVEL_RULES, formatBoostNumber } from './server-boost.ts';

interface ServerLevelPanelProps {
  guildId: string;
  memberCount?: number;
  onlineCount?: number;
  /** The energy that members have given so far. */
  initialBoostScore?: number;
  isMember: boolean;
  /**
   * Offered only to members whose energy is used up.
   */
  onOpenEnergySupply: () => void;
}

/**
 * The amount in the field at first, and again after a successful boost.
 */
const FIRST_AMOUNT = 100;
/**
 * Used by the mutation and by BoostButton's useIsMutating. If the two keys differed, the button
 * would not notice a running boost.
 */
const BOOST = { mutationKey: ['guild-boost'] };
/**
 * Rounds down and never goes below zero: 12.9 gives 12, while -3 and undefined give 0.
 */
const wholeOf = (points: number | undefined) => Math.max(0, Math.floor(points ?? 0));

/** Shows the guild's level and each level's benefits, and lets members boost it. */
export function ServerLevelPanel({
  guildId,
  initialBoostScore,
  isMember,
  onOpenEnergySupply,
  ...counts
}: ServerLevelPanelProps) {
  const { section } = useClientOperationsConfig();
  const { boost_presets, rules } = section('server_levels');
  // Until the account has been read the balance counts as 0, so no amount can be boosted yet.
  const { data: balance = 0 } = useQuery({
    ...energyAccountQuery,
    staleTime: 60_000,
    select: ({ data }) => wholeOf(data?.balance?.balance),
  });
  // A copy of the prop, so that a successful boost can raise the shown total before the parent
  // passes a new one.
  const [points, setPoints] = useState(wholeOf(initialBoostScore));
  // The field feeds this with digits only, nine at most: 'a12b' becomes 12. An emptied field
  // becomes 0, which disables the button.
  const [amount, setAmount] = useState(FIRST_AMOUNT);
  const [showsRules, setShowsRules] = useState(false);
  const [known, setKnown] = useState(initialBoostScore);
  // Takes over a new score during rendering, for instance 500 becoming 700 when others boost.
  // Remounting the panel instead would lose the typed amount. `known` has to be updated as well,
  // or the condition would stay true and rendering would never settle.
  if (known !== initialBoostScore) {
    setKnown(initialBoostScore);
    setPoints(wholeOf(initialBoostScore));
  }
  const { current, next, percent, remaining } = boostProgress(points);

  // A boost changes both the user's energy and the guild's score, so both are reloaded together.
  const refresh = () => Promise.all([refreshEnergy(), refreshGuild(guildId)]);
  const isShown = useIsOpen(true);
  const { mutate: boost, error } = useMutation({
    ...BOOST,
    meta: { silent: true },
    // The amount comes in as an argument, so typing during the request changes neither what was
    // sent nor what the callbacks below report.
    mutationFn: (given: number) =>
      sendOnce({
        send: () => answerOf(postApiGuildsByIdLevelBoost({ path: { id: guildId }, body: { points: given } })),
        refresh,
        unclear: '未能确认助力结果，能量可能已扣除，请先查看可用能量',
      }),
    async onSuccess(answer, given) {
      // The total in the answer wins, as it may include boosts by others. Without one the amount
      // is added: 500 and 10 give 510.
      setPoints((before) => answer?.guild_boost_points ?? before + given);
      // Resets the field only if it still holds the amount sent. If 10 was sent and 25 typed
      // meanwhile, 25 stays.
      setAmount((typed) => (typed === given ? FIRST_AMOUNT : typed));
      // The mutation counts as running until this ends, which keeps the button from taking another
      // boost while the old balance is still shown.
      await refresh();
      toast('success', `已为服务器助力 ${given} 能量`);
    },
    onError(failure) {
      // An unclear outcome is told in the panel itself while that is shown. Once the panel is
      // gone, and for other failures, a toast has to tell it.
      if (!(failure instanceof UnclearOutcome && isShown())) toastFailure(failure, '服务器助力失败，请稍后重试');
    },
  });
  // Other errors pass `false` here, as onError has already shown them in a toast.
  const doubt = useFailureText(error instanceof UnclearOutcome && error);

  return (
    <section aria-label="服务器等级" className="h-full overflow-y-auto px-7 py-5">
      <header className="flex items-center gap-2">
        <ShieldIcon className="text-accent" />
        <h2 className="grow text-title font-semibold">服务器等级</h2>
        <p className="flex gap-4 text-note text-muted">
          <span>{formatBoostNumber(counts.onlineCount)} 在线</span>
          <span>{formatBoostNumber(counts.memberCount)} 成员</span>
        </p>
      </header>
      <p className="mt-1 text-muted">
        服务器通过成员能量助力提升等级
        <button type="button" onClick={() => setShowsRules(true)} className="ml-3 text-accent">
          规则说明
        </button>
      </p>

      <div className="mt-6 grid grid-cols-[minmax(0,1fr)_minmax(0,1fr)] gap-4">
        <div className="flex flex-col rounded-l bg-raised p-6">
          <p className="text-[56px] leading-none font-bold text-accent">Lv.{current.level}</p>
          <p className="mt-3 text-muted">当前累计助力能量：{formatBoostNumber(points)}</p>
          <div className="mt-auto pt-6">
            <p className="flex justify-between text-note">
              <span>升级进度</span>
              <span className="text-muted">
                {next ? `距离 Lv.${next.level} 还差 ${formatBoostNumber(remaining)}` : '已达到当前最高等级'}
              </span>
            </p>
            <ProgressBar label="升级进度" percent={percent} className="mt-2" />
          </div>
        </div>

        <div className="rounded-l bg-raised p-6">
          <label className="text-note text-muted">
            服务器助力
            <span className="mt-1.5 flex gap-2.5">
              <input
                inputMode="numeric"
                value={amount}
                onChange={(event) => setAmount(Number(event.target.value.replace(/\D/g, '').slice(0, 9)))}
                className="h-9 min-w-0 grow rounded-s bg-window px-3 text-body text-text outline outline-line focus:outline-2 focus:outline-accent"
              />
              <BoostButton disabled={!isMember || amount <= 0 || amount > balance} onBoost={() => boost(amount)} />
            </span>
          </label>
          <div className="mt-2.5 grid grid-cols-4 gap-2">
            {boostPresets(boost_presets).map((preset) => (
              <Button key={preset} size="s" aria-pressed={preset === amount} onClick={() => setAmount(preset)}>
                {preset}
              </Button>
            ))}
          </div>
          <MessageLine className="mt-3">{doubt}</MessageLine>
          {!isMember && <p className="mt-3 text-note text-warning">关注服务器后才能参与助力</p>}
          <dl className="mt-5 grid grid-cols-2 gap-3">
            <Figure name="可用能量" value={balance} />
            <Figure name="累计助力" value={points} />
          </dl>
          {isMember && balance <= 0 && (
            <button type="button" onClick={onOpenEnergySupply} className="mt-3 text-note text-accent">
              去能量补给站获取能量
            </button>
          )}
        </div>
      </div>

      <h3 className="mt-7 text-title font-semibold">等级权益</h3>
      <p className="text-note text-muted">累计能量不清零，等级按总累计能量计算</p>
      <Tiers key={current.level} current={current} points={points} />

      <Dialog
        open={showsRules}
        onClose={() => setShowsRules(false)}
        title="服务器等级规则"
        subtitle="助力能量会影响服务器等级和对应权益。"
        closeLabel="关闭规则说明"
      >
        <ol className="grid list-decimal gap-2 pl-5 text-muted">
          {getRuntimeStringList(rules, DEFAULT_SERVER_LEVEL_RULES).map((rule) => (
            <li key={rule}>{rule}</li>
          ))}
        </ol>
      </Dialog>
    </section>
  );
}

const Energy = () => <Picture src="/images/energy-supply/icon-energy.svg" className="size-4" />;

function BoostButton({ disabled, onBoost }: { disabled: boolean; onBoost: () => void }) {
  // One boost at a time in this window, even when the panel was left and opened again.
  const boosting = useIsMutating(BOOST) > 0;
  // The label follows `boosting` directly; the busy state goes through useSettled first.
  const settled = useSettled(boosting);
  return (
    <Button look="primary" ignoreDoubleClick disabled={disabled} busy={!settled} onClick={onBoost}>
      <Energy />
      {boosting ? '助力中' : '助力'}
    </Button>
  );
}

/**
 * Renders a dt and a dd, so it belongs inside a dl.
 */
function Figure({ name, value }: { name: string; value: number }) {
  return (
    <div className="rounded-m bg-page px-4 py-3">
      <dt className="text-hint text-muted">{name}</dt>
      <dd className="mt-0.5 flex items-center gap-1.5 text-lead font-semibold tabular-nums">
        <Energy />
        {formatBoostNumber(value)}
      </dd>
    </div>
  );
}

/** An odd number of cards fits exactly, so that with the selected one in the centre none is cut off at the sides. */
const CARD_WIDTH =
  'w-[calc((100cqw-24px)/3)] @min-[1073px]:w-[calc((100cqw-48px)/5)] @min-[1507px]:w-[calc((100cqw-72px)/7)]';

/** Remounted when the guild's level changes, which selects the new level. */
function Tiers({ current, points }: { current: ServerLevelTier; points: number }) {
  // The initial value is read only on mounting, which is why a new level needs the new key that
  // the panel sets.
  const [selected, setSelected] = useState(current.level);
  const row = useRef<HTMLDivElement>(null);
  useEffect(() => {
    const view = row.current;
    // The level doubles as the index among the cards, which relies on the tiers being listed from
    // level 0 upwards without gaps.
    const card = view?.children[selected];
    // Covers a missing row or card, and narrows the type to one that has offsets.
    if (!(card instanceof HTMLElement)) return;
    // Puts the card in the middle. In a row 600 wide, a card of 200 at offset 800 scrolls to 800 -
    // 200 = 600, leaving 200 on both sides. The row is positioned, so offsetLeft is measured from
    // it.
    view?.scrollTo({ left: card.offsetLeft - (view.clientWidth - card.offsetWidth) / 2, behavior: 'smooth' });
  }, [selected]);
  // Cards whose threshold the points haven't reached are dimmed, except the selected one.
  return (
    <div ref={row} className="@container relative mt-3 flex snap-x snap-mandatory gap-3 overflow-x-auto pb-3">
      {SERVER_LEVEL_TIERS.map(({ level, required, benefits }) => (
        <button
          key={level}
          type="button"
          aria-pressed={level === selected}
          onClick={() => setSelected(level)}
          className={`relative flex ${CARD_WIDTH} shrink-0 snap-start flex-col rounded-m bg-raised p-4 text-left outline-line transition aria-pressed:outline-2 aria-pressed:outline-accent aria-pressed:-outline-offset-2 ${level !== selected && points < required ? 'opacity-75' : ''}`}
        >
          <span className="flex items-center gap-2 text-title font-semibold">
            Lv.{level}
            {level === current.level && <Tag>当前等级</Tag>}
          </span>
          <span className="text-hint text-muted">累计助力能量达到 {formatBoostNumber(required)}</span>
          <span className="mt-3 grid gap-1.5 text-note">
            {benefits.map((benefit) => (
              <span key={benefit} className="flex items-start gap-1.5">
                <CheckIcon className="mt-0.75 size-3.5 text-accent" />
                {benefit}
              </span>
            ))}
          </span>
        </button>
      ))}
    </div>
  );
}
