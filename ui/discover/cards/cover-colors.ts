import { useEffect, useEffectEvent, useState } from 'react';
import { extractDominantColor } from '../../kit/display/dominant-color.ts';
import { trimmedText } from '../../kit/record.ts';
import type { ListedGuild } from '../../service/guild/guild.ts';
import { cdnUrl } from '../../service/pictures/cdn-url.ts';

type Rgb = readonly [red: number, green: number, blue: number];

/** The channels of "rgb(r, g, b)"; a dark grey while a cover's colour isn't known. */
export function channelsOf(color = ''): Rgb {
  const [, red, green, blue] = /^rgb\((\d+),\s*(\d+),\s*(\d+)\)$/.exec(color) ?? [];
  return red ? [Number(red), Number(green), Number(blue)] : [34, 34, 38];
}

/** Whether white text on that colour would have a contrast below 3.5. */
export function isPale(color: Rgb): boolean {
  const linear = (channel: number) => ((channel / 255 + 0.055) / 1.055) ** 2.4;
  return 0.2126 * linear(color[0]) + 0.7152 * linear(color[1]) + 0.0722 * linear(color[2]) > 0.25;
}

export const rgba = (channels: readonly number[], alpha: number) => `rgba(${channels.join(', ')}, ${alpha})`;

/** Each cover's colour, which tints its card, by guild id. The colours of one list are set in one update. */
export function useCoverColors(guilds: readonly ListedGuild[]): Readonly<Record<string, string | undefined>> {
  const [colors, setColors] = useState<Record<string, string>>({});
  const lacksColor = useEffectEvent((guild: ListedGuild) => trimmedText(guild.cover_image) && !colors[guild.id]);
  useEffect(() => {
    const wanted = guilds.filter((guild) => lacksColor(guild));
    if (wanted.length === 0) return;
    let current = true;
    const read = async ({ id, cover_image }: ListedGuild) => [
      id,
      await extractDominantColor(cdnUrl(trimmedText(cover_image))),
    ];
    void Promise.all(wanted.map(read)).then((found) => {
      if (current) setColors((known) => ({ ...known, ...Object.fromEntries(found) }));
    });
    return () => {
      current = false;
    };
  }, [guilds]);
  return colors;
}
