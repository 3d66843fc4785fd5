/*
 * Starts the selected game and lets the user edit how it is started. The settings come from this
 * screen's saved map, then from storage or the scan, and `launchTarget` reduces them to one string
 * that both enables the button and is launched. The dialog hands its result to `save`, which
 * writes to storage and to the map; the changed map then yields the new target.
 */
import { useMemo, useState } from 'react';
import { Button } from '../../kit/controls/button.tsx';
import { IconButton } from '../../kit/controls/icon-button.tsx';
import { ChevronDownIcon, PlayIcon } from '../../kit/display/icons.ts';
import { desktop } from '../../service/desktop.ts';
import { GameLaunchSettingsModal } from './game-launch-settings-modal.tsx';
import type { AcceleratorGame } from './games.ts';
import { type GameLaunchSettings, launchTarget, readLaunchSettings, storeLaunchSettings } from './launch-settings.ts';

/**
 * Used while no game is selected: the empty path gives an empty target, which disables the start
 * button.
 */
const NO_SETTINGS: GameLaunchSettings = { mode: 'custom', steamUrl: '', customPath: '' };

/** The "启动游戏" button, combined with the button for its launch settings. */
export function LaunchButton({ game }: { game?: AcceleratorGame }) {
  const [editing, setEditing] = useState(false);
  // Saved settings also stay in state, so they apply on this screen even if writing to storage fails.
  const [saved, setSaved] = useState(new Map<string, GameLaunchSettings>());
  // Storage is read again only when the game or the saved map changes, not on every render.
  const settings = useMemo(
    () => (game ? (saved.get(game.name) ?? readLaunchSettings(game)) : NO_SETTINGS),
    [game, saved],
  );
  const target = launchTarget(settings);
  const tint = target ? 'bg-accent-soft text-accent' : '';

  // Without a scanner the click does nothing, and the catch keeps a failed launch from becoming an
  // unhandled rejection.
  const launchSelectedGame = () => desktop.gameScanner?.launch(target).catch(() => {});
  const save = (next: GameLaunchSettings) => {
    if (!game) return;
    storeLaunchSettings(game.name, next);
    // React compares state by identity, so changing the old map in place would neither render
    // again nor recompute `settings`.
    setSaved(new Map(saved).set(game.name, next));
  };

  return (
    <div className="flex gap-px">
      <Button
        size="s"
        disabled={!target}
        ignoreDoubleClick
        onClick={launchSelectedGame}
        className={`rounded-r-none ${tint}`}
      >
        <PlayIcon />
        启动游戏
      </Button>
      <IconButton
        label="游戏启动设置"
        look="filled"
        size="s"
        onClick={() => setEditing(true)}
        className={`size-7 rounded-l-none ${tint}`}
      >
        <ChevronDownIcon />
      </IconButton>
      <GameLaunchSettingsModal open={editing} onClose={() => setEditing(false)} settings={settings} onSave={save} />
    </div>
  );
}
