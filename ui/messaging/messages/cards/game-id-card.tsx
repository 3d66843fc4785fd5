/*
 * Shows the game id from a parsed game card with a copy button. The outcome of the last copy is
 * the only state, and it selects both the button's label and its icon.
 */
import { useState } from 'react';
import { copyTextToClipboard } from '../../../kit/clipboard.ts';
import { IconButton } from '../../../kit/controls/icon-button.tsx';
import { CheckIcon, CopyIcon } from '../../../kit/display/icons.ts';
import { Picture } from '../../../kit/display/picture.tsx';
import { cdnUrl } from '../../../service/pictures/cdn-url.ts';
import type { GameCard } from '../../formats/game-card.ts';

/**
 * The keys double as the possible states of the card, so a new state needs its text here.
 */
const TIPS = { new: '复制游戏ID', copied: '已复制', failed: '复制失败，请重试' };

/** A player's in-game id, which can be copied. */
export function GameIdCard({ card }: { card: GameCard }) {
  const [state, setState] = useState<keyof typeof TIPS>('new');
  // The state changes only after the clipboard call has answered. No timer resets it, so the check
  // mark stays until a later copy fails or the card is mounted again. After a failure the button
  // still works, and another click tries again.
  const copy = async () => setState((await copyTextToClipboard(card.value)) ? 'copied' : 'failed');
  return (
    <div className="my-1 w-65 max-w-full rounded-m bg-raised px-3.5 py-3 text-left">
      <p className="text-hint text-muted">我的游戏ID</p>
      <div className="mt-0.5 flex items-center gap-2">
        <b className="grow truncate text-lead font-semibold select-text">{card.value}</b>
        <IconButton label={TIPS[state]} onClick={copy}>
          {state === 'copied' ? <CheckIcon className="text-success" /> : <CopyIcon />}
        </IconButton>
      </div>
      <p className="mt-2 flex items-center gap-2 border-t border-line pt-2.5 text-note text-muted">
        <Picture
          src={cdnUrl(card.gameIcon)}
          fallback="/images/chat/icons/icon-game-id.svg"
          className="size-5 rounded-[4px] object-cover"
        />
        <span className="truncate">{card.gameName}</span>
      </p>
    </div>
  );
}
