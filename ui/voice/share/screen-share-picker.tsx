/*
 * Shows the dialog that starts a screen share or changes a running one. Sources come from the
 * desktop shell, while the right to a resolution comes from the caller's props or from a backpack
 * query that runs while the dialog is open. The selected source and the lock are derived on each
 * render from the lists, the running share and the user's choices, so they follow late results
 * without effects. Confirming hands the settings to the caller and closes; with a locked
 * resolution it leads to the energy supply instead.
 */
import { useQuery } from '@tanstack/react-query';
import { type ReactNode, useState } from 'react';
import type { ScreenShareSource } from '../../../bridge/payloads.ts';
import { Button } from '../../kit/controls/button.tsx';
import { Switch } from '../../kit/controls/switch.tsx';
import { LockIcon } from '../../kit/display/icons.ts';
import { Dialog } from '../../kit/layers/dialog.tsx';
import { desktop } from '../../service/desktop.ts';
import { backpackQuery } from '../../service/points/backpack.ts';
import { useShellList } from '../react/use-shell-list.ts';
import { isDesktopShell, isMac } from '../rtc/adapter.ts';
import type { ScreenShareOptions } from '../voice.ts';
import {
  cardsForAll,
  cardsInBackpack,
  formatCardExpiry,
  isScreenShareResolutionUnlocked,
  type Resolution,
  type ResolutionCards,
} from './share-cards.ts';
import { BrowserSources, ShareSources, type SourceTab, sourcesOf } from './share-sources.tsx';

/**
 * Carries the whole source rather than its id, so the caller needs no second lookup.
 */
export interface ScreenShareChoice extends Omit<ScreenShareOptions, 'sourceId'> {
  /** Undefined in a plain browser. */
  source?: ScreenShareSource;
}

interface ScreenSharePickerProps {
  open: boolean;
  onClose: () => void;
  onStart: (choice: ScreenShareChoice) => void;
  /**
   * Without it the link is hidden, and a locked resolution leaves the footer button disabled.
   */
  onOpenEnergySupply?: () => void;
  /** The share whose settings are changed: every opening starts with them. */
  running?: ScreenShareOptions | null;
  /** Without these two props the picker queries the backpack itself. */
  screenShareResolutionCards?: ResolutionCards;
  hasScreenShareDurationCard?: boolean;
}

/**
 * The order of the keys is the order of the buttons.
 */
const RESOLUTIONS: Record<Resolution, string> = { '720p': '720P', '1080p': '1080P', original: '原画' };
const FRAME_RATES = [15, 30, 60] as const;
const AUDIO_HINT = isMac
  ? 'macOS 暂不支持采集系统/程序音频'
  : 'win10 (低于19044版本) 无法共享程序声音，若要共享音频，请选择共享屏幕';

/**
 * Without the shell's screen share bridge the list is empty rather than an error.
 */
const listSources = async () => (await desktop.screenShare?.listSources()) ?? [];

/**
 * Decides which resolutions are locked. Explicit cards win over the duration card flag, which
 * alone stands for cards of every resolution. If neither is given, the backpack decides.
 */
function useEntitlement({ open, screenShareResolutionCards, hasScreenShareDurationCard }: ScreenSharePickerProps) {
  const given = screenShareResolutionCards ?? (hasScreenShareDurationCard ? cardsForAll() : undefined);
  const { data, isError, isFetching } = useQuery({
    ...backpackQuery,
    queryKey: ['screen-share-backpack'],
    staleTime: 0,
    retry: false,
    refetchOnWindowFocus: false,
    enabled: open && !given,
    meta: { silent: true },
  });
  // A failed or unfinished query counts as an empty backpack, even if an earlier result is cached,
  // so an error never unlocks anything by itself.
  const cards = given ?? cardsInBackpack(isError || !data ? [] : data);
  return {
    checking: !given && isFetching,
    isLocked: (key: Resolution) => !isScreenShareResolutionUnlocked(cards, key, hasScreenShareDurationCard),
    expiryOf: (key: Resolution) => formatCardExpiry(cards[key]) ?? '有效期内',
  };
}

/** Picks the source and quality of a screen share. For a new share, the settings are kept while it is mounted. */
export function ScreenSharePicker(props: ScreenSharePickerProps) {
  const { open, onClose, onStart, onOpenEnergySupply, running } = props;
  const { checking, isLocked, expiryOf } = useEntitlement(props);
  const sources = useShellList(open, listSources, '枚举源失败');
  const [tab, setTab] = useState<SourceTab>('app');
  /** A choice is valid only for the source list in which it was made. */
  const [choice, setChoice] = useState<{ among: typeof sources; source?: ScreenShareSource }>();
  const [resolution, setResolution] = useState<Resolution>('720p');
  const [frameRate, setFrameRate] = useState<ScreenShareOptions['frameRate']>(30);
  // Holds the wish only; `shareAudio` below turns it off on a Mac without losing it.
  const [audioWanted, setAudioWanted] = useState(true);
  const [highlighted, setHighlighted] = useState(false);

  // Compares with the previous render to catch the moment of opening. Setting state during render
  // makes React render again before it shows the old settings, and updating `wasOpen` first keeps
  // this from looping. Later changes of `running` don't overwrite what the user has edited in the
  // open dialog.
  const [wasOpen, setWasOpen] = useState(false);
  if (open !== wasOpen) {
    setWasOpen(open);
    if (open && running) {
      // Ids of screens start with `screen:`; anything else, or no id, opens the program tab.
      setTab(running.sourceId?.startsWith('screen:') ? 'screen' : 'app');
      setResolution(running.resolution);
      setFrameRate(running.frameRate);
      setAudioWanted(running.shareAudio);
    }
  }

  const shared = sources.items.find(({ id }) => id === running?.sourceId);
  // The shared source comes before the first of its kind: with window:1 and window:2 offered and
  // window:2 running, the program tab yields window:2.
  const firstOf = (kind: SourceTab) => {
    const offered = sourcesOf(sources.items, kind);
    return offered.find((item) => item === shared) ?? offered[0];
  };
  // A running share proposes its own source or none, so that changing the quality can't silently
  // switch to another window. A new share falls back to a program, then to a screen, if the
  // current tab is empty.
  const proposed = running ? shared : (firstOf(tab) ?? firstOf('app') ?? firstOf('screen'));
  // Compares the lists by identity, so a new list drops the old choice. A choice without a source
  // still counts: it means that the user opened an empty tab.
  const source = choice?.among === sources ? choice.source : proposed;
  const locked = isLocked(resolution);
  const shareAudio = audioWanted && !isMac;

  const openEnergySupply = () => {
    onClose();
    onOpenEnergySupply?.();
  };
  // The footer button is disabled during the check, and in the shell also when an unlocked share
  // has no source. In a browser `source` stays undefined.
  const confirm = () => {
    if (locked) {
      setHighlighted(true);
      return openEnergySupply();
    }
    onStart({ source, resolution, frameRate, shareAudio });
    onClose();
  };

  // The check comes first, since until it ends the missing cards would look like a lock.
  const [headline, explanation] = checking
    ? ['正在校验屏幕共享权益', '正在检查你的时长卡状态，请稍候。']
    : locked
      ? [`${RESOLUTIONS[resolution]} 需要时长卡`, '兑换屏幕共享时长卡后即可使用，到期后需重新兑换。']
      : [`${RESOLUTIONS[resolution]} 已解锁`, `当前可用，${expiryOf(resolution)}`];

  return (
    <Dialog
      open={open}
      onClose={onClose}
      title="屏幕共享"
      width={880}
      footer={
        <>
          <p className="grow self-center text-note text-muted">当前观众上限：20人</p>
          <Button
            look="primary"
            disabled={checking || (locked ? !onOpenEnergySupply : isDesktopShell && !source)}
            onClick={confirm}
          >
            {locked ? '前往获取' : '开始共享'}
          </Button>
        </>
      }
    >
      <div className="flex gap-6 pt-2">
        {isDesktopShell ? (
          <ShareSources
            sources={sources}
            tab={tab}
            onTab={(next) => {
              setTab(next);
              // Switching tabs also selects a source there. Otherwise the one from the hidden tab
              // would stay selected and could be shared unnoticed.
              setChoice({ among: sources, source: firstOf(next) });
            }}
            selected={source}
            onSelect={(next) => setChoice({ among: sources, source: next })}
          />
        ) : (
          <BrowserSources />
        )}
        <div className="grid w-72 shrink-0 content-start gap-4">
          <Setting name="分辨率">
            <div className="flex gap-2">
              {(Object.keys(RESOLUTIONS) as Resolution[]).map((key) => (
                <Option
                  key={key}
                  chosen={key === resolution}
                  onChoose={() => {
                    // A locked resolution can be chosen too: that highlights the explanation and
                    // turns the footer button into the way to get a card.
                    setResolution(key);
                    setHighlighted(isLocked(key));
                  }}
                >
                  <span className="flex items-center justify-center gap-1 font-medium">
                    {RESOLUTIONS[key]}
                    {isLocked(key) && <LockIcon className="size-3.5" />}
                  </span>
                  <span className="text-hint text-muted">
                    {checking ? '校验中' : isLocked(key) ? '时长卡' : expiryOf(key)}
                  </span>
                </Option>
              ))}
            </div>
            <div
              className={`mt-2 h-21 rounded-s border px-3 py-2.5 transition-colors ${highlighted && locked ? 'border-warning bg-warning/10' : 'border-transparent bg-panel'}`}
            >
              <div className="mb-0.5 flex items-center justify-between text-note">
                <p className="font-medium">{headline}</p>
                {onOpenEnergySupply && (
                  <button type="button" onClick={openEnergySupply} className="h-6 text-accent hover:underline">
                    去能量补给站
                  </button>
                )}
              </div>
              <p className="text-hint text-muted">{explanation}</p>
            </div>
          </Setting>
          <Setting name="帧率">
            <div className="flex gap-2">
              {FRAME_RATES.map((rate) => (
                <Option key={rate} chosen={rate === frameRate} onChoose={() => setFrameRate(rate)}>
                  {rate}帧
                </Option>
              ))}
            </div>
          </Setting>
          <Setting name="音频">
            <div className="flex items-center justify-between">
              <span className={isMac ? 'opacity-45' : ''}>共享该程序的声音</span>
              <Switch label="共享该程序的声音" checked={shareAudio} disabled={isMac} onChange={setAudioWanted} />
            </div>
            <p className="mt-1.5 text-hint text-muted">{AUDIO_HINT}</p>
          </Setting>
        </div>
      </div>
    </Dialog>
  );
}

/**
 * The legend names the whole group of controls for screen readers.
 */
function Setting({ name, children }: { name: string; children: ReactNode }) {
  return (
    <fieldset>
      <legend className="mb-2 text-note text-muted">{name}</legend>
      {children}
    </fieldset>
  );
}

/**
 * `aria-pressed` both announces the choice and drives its styling, so the two can't disagree.
 */
function Option({ chosen, onChoose, children }: { chosen: boolean; onChoose: () => void; children: ReactNode }) {
  return (
    <button
      type="button"
      aria-pressed={chosen}
      onClick={onChoose}
      className="grow basis-0 rounded-s border border-transparent bg-hover py-1.5 transition hover:brightness-112 aria-pressed:border-accent aria-pressed:bg-accent-soft aria-pressed:text-accent"
    >
      {children}
    </button>
  );
}
