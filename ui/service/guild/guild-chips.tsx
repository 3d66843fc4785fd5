/** The two chips beside a guild's name: its short number and its level. */
import type { ComponentProps } from 'react';
import { Tooltip } from '../../kit/layers/tooltip.tsx';
import { copyText } from '../window/copy-text.ts';
import { getServerLevelTier } from './levels/server-level.ts';
import { Shine } from './levels/shine.tsx';

const chip =
  'relative inline-flex h-5 shrink-0 items-center overflow-hidden rounded-full px-2 text-[11px] font-medium whitespace-nowrap';

const isVanityId = (sid: string) => /^\d{1,6}$/.test(sid);

/** A click copies the number, and doesn't bubble to the surrounding card. */
export function ServerIdChip({ sid }: { sid: string }) {
  const vanity = isVanityId(sid);
  return (
    <Tooltip label="点击复制服务器ID">
      <button
        type="button"
        onClick={(event) => {
          event.stopPropagation();
          void copyText(sid, '已复制服务器 ID');
        }}
        className={`${chip} ${vanity ? 'bg-accent-soft text-accent' : 'bg-hover text-muted hover:text-text'}`}
      >
        ID:{sid}
        {vanity && <Shine strength={[0.12, 0.06]} />}
      </button>
    </Tooltip>
  );
}

const LEVEL_LOOKS = [
  'bg-hover text-muted',
  'bg-hover text-success',
  'bg-success/15 text-success',
  'bg-hover text-accent',
  'bg-accent-soft text-accent',
  'bg-warning/15 text-warning',
  'bg-warning text-window',
];

/** Rendered as a button when it has `onClick`. */
export function ServerLevelChip({ guildLevel, ...button }: { guildLevel?: number } & ComponentProps<'button'>) {
  const { level } = getServerLevelTier(guildLevel);
  const shown = { 'data-level': level, className: `${chip} ${LEVEL_LOOKS[level]}`, children: `Lv.${level}` };
  return button.onClick ? <button type="button" {...button} {...shown} /> : <span {...shown} />;
}
