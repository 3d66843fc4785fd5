// Line icons of the look: 24 px grid, stroke 1.7, round ends.
import { ink, type Picture } from './drawing.ts';

const bell = 'M6 16V11a6 6 0 0 1 12 0v5l1.500 2h-15zM10 20.500a2 2 0 0 0 4 0';
const cross = 'm6 6 12 12M18 6 6 18';
const plus = 'M12 5v14M5 12h14';
const smile = 'M12 3a9 9 0 1 0 0 18 9 9 0 0 0 0-18M8.500 14a4 4 0 0 0 7 0M9 9.500v.01M15 9.500v.01';
const photo =
  'M5 5h14a1 1 0 0 1 1 1v12a1 1 0 0 1-1 1H5a1 1 0 0 1-1-1V6a1 1 0 0 1 1-1M4.500 17l5-5 4 4 2.500-2.500 3.500 3.500M15.500 9v.01';
const file = 'M7 3h7l5 5v12a1 1 0 0 1-1 1H7a1 1 0 0 1-1-1V4a1 1 0 0 1 1-1M14 3v5h5';
const reply = 'M10 6 4 12l6 6M4 12h9a7 7 0 0 1 7 7';
const pad =
  'M7 8h10a4 4 0 0 1 4 4v2a3 3 0 0 1-5.400 1.800L15 15H9l-.600.800A3 3 0 0 1 3 14v-2a4 4 0 0 1 4-4M7.500 10.500v3M6 12h3M15.500 11v.01M17.500 13v.01';
const speaker = 'M4 10v4h4l5 4V6L8 10zM17 9a4 4 0 0 1 0 6M19.500 6.500a8 8 0 0 1 0 11';
const hash = 'M5 9h15M4 15h15M10 4 8 20M16 4l-2 16';
const people =
  'M9 11a3.500 3.500 0 1 0 0-7 3.500 3.500 0 0 0 0 7M3 19a6 6 0 0 1 12 0M16 4.500a3.500 3.500 0 0 1 0 6M18 14.500a6 6 0 0 1 3 4.500';
const trophy = 'M8 4h8v6a4 4 0 0 1-8 0zM8 6H5a3 3 0 0 0 3 4M16 6h3a3 3 0 0 1-3 4M12 14v3M8.500 20h7M10 17h4v3h-4z';
const bolt = 'M13 3 5 14h6l-1 7 8-11h-6z';
const compass = 'M12 3a9 9 0 1 0 0 18 9 9 0 0 0 0-18M15.500 8.500l-2 5-5 2 2-5z';
const camera =
  'M5 8h3l1.500-2.500h5L16 8h3a1 1 0 0 1 1 1v9a1 1 0 0 1-1 1H5a1 1 0 0 1-1-1V9a1 1 0 0 1 1-1M12 16.500a3.200 3.200 0 1 0 0-6.400 3.200 3.200 0 0 0 0 6.400';
const refresh = 'M19.500 12a7.500 7.500 0 1 1-2.200-5.300L19.500 9M19.500 4.500V9H15';
const cap = 'M2 9.500 12 5l10 4.500L12 14zM6 11.500V16c3 3 9 3 12 0v-4.500M22 9.500V15';
const calendar =
  'M5 6h14a1 1 0 0 1 1 1v12a1 1 0 0 1-1 1H5a1 1 0 0 1-1-1V7a1 1 0 0 1 1-1M4 10.500h16M8 3.500V7M16 3.500V7';
const down = 'm6 9 6 6 6-6';

const icon = (path: string, color: string = ink.muted, width = 1.7): Picture => ({
  width: 24,
  height: 24,
  svg: `<svg xmlns="http://www.w3.org/2000/svg" width="24" height="24" viewBox="0 0 24 24" fill="none" stroke="${color}" stroke-width="${width}" stroke-linecap="round" stroke-linejoin="round"><path d="${path}"/></svg>`,
});

const named = (folder: string, icons: Record<string, string>, color?: string) =>
  Object.fromEntries(Object.entries(icons).map(([name, path]) => [`${folder}/${name}.svg`, icon(path, color)]));

export const icons: Record<string, Picture> = {
  ...named('channel', {
    'icon-calendar': calendar,
    'icon-category-expand': down,
    'icon-dropdown-menu': down,
    'icon-edit-cover': camera,
    'icon-mark-read': 'm3 13 4 4 8-9M11 16l1 1 9-9',
    'icon-recruit': 'M9 11a3.500 3.500 0 1 0 0-7 3.500 3.500 0 0 0 0 7M3 19a6 6 0 0 1 12 0M19 8v6M16 11h6',
    'icon-text-channel': hash,
    'icon-trophy': trophy,
  }),
  'channel/icon-pinned.svg': icon('M9 4h6l-1 6 3 3v1.500H7V13l3-3zM12 14.500V20', ink.accent),
  ...named('chat/icons', {
    'icon-audio': speaker,
    'icon-bold': 'M7 5h6a3.500 3.500 0 0 1 0 7H7zM7 12h7a3.500 3.500 0 0 1 0 7H7z',
    'icon-close': cross,
    'icon-close-new': cross,
    'icon-code': 'm8 7-5 5 5 5M16 7l5 5-5 5',
    'icon-code-block':
      'M5 4h14a1 1 0 0 1 1 1v14a1 1 0 0 1-1 1H5a1 1 0 0 1-1-1V5a1 1 0 0 1 1-1M10 9l-3 3 3 3M14 9l3 3-3 3',
    'icon-divider': 'M4 12h16M8 6h8M8 18h8',
    'icon-download': 'M12 4v11M7 11l5 5 5-5M5 20h14',
    'icon-file': file,
    'icon-heading': 'M6 5v14M18 5v14M6 12h12',
    'icon-input-close': cross,
    'icon-input-reply': reply,
    'icon-insert-image': photo,
    'icon-italic': 'M10 5h8M6 19h8M14 5l-4 14',
    'icon-link': 'M10 14a4 4 0 0 0 6 .500l3-3a4 4 0 0 0-6-5.500l-1 1M14 10a4 4 0 0 0-6-.500l-3 3a4 4 0 0 0 6 5.500l1-1',
    'icon-minimize': 'M14 4v6h6M10 20v-6H4M20 4l-6 6M4 20l6-6',
    'icon-notification-bell': bell,
    'icon-palette':
      'M12 3a9 9 0 1 0 0 18c1.500 0 2-1 1.500-2-.800-1.700.200-3 2-3H18a3 3 0 0 0 3-3.500A9 9 0 0 0 12 3M7.500 11.500v.01M10 7.500v.01M14.500 7.500v.01',
    'icon-photo': 'M4 9V4h5M20 9V4h-5M4 15v5h5M20 15v5h-5',
    'icon-plus': plus,
    'icon-plus-circle': 'M12 3a9 9 0 1 0 0 18 9 9 0 0 0 0-18M12 8v8M8 12h8',
    'icon-smiley': smile,
    'icon-strikethrough': 'M4 12h16M8 8a4 3 0 0 1 8-.500M16 16a4 3 0 0 1-8 .500',
    'icon-toolbar-emoji': reply,
    'icon-toolbar-more': 'M6 12h.01M12 12h.01M18 12h.01',
    'icon-toolbar-smiley': smile,
    'icon-underline': 'M7 4v7a5 5 0 0 0 10 0V4M6 20h12',
    'icon-upload-file': `${file}M12 18v-6M9.500 14.500 12 12l2.500 2.500`,
    'icon-upload-image': photo,
  }),
  'chat/icons/icon-invite-expired.svg': icon(
    'M12 3a9 9 0 1 0 0 18 9 9 0 0 0 0-18M12 7.500V12l3 2M5.500 5.500l13 13',
    '#6b6f77',
  ),
  ...named('discover', { 'icon-user': people }),
  'discover/icon-all.svg': icon(pad, ink.accent),
  ...named(
    'energy-supply',
    { 'icon-close': cross, 'icon-refresh': refresh, 'icon-energy-detail': 'M6 4h12v16l-3-2-3 2-3-2-3 2zM9 9h6M9 13h4' },
    ink.text,
  ),
  'home/icon-accelerator-default.svg': icon(bolt, ink.muted),
  'home/icon-accelerator-active.svg': icon(bolt, ink.accent),
  'home/icon-crown.svg': icon('M4 8l4 4 4-7 4 7 4-4-2 10H6z', ink.gold),
  'home/icon-energy-badge.svg': icon(
    'M12 3l7 4v7c0 4-3.500 6-7 7-3.500-1-7-3-7-7V7zM12.500 8 9.500 12.500h5L11.500 17',
    ink.gold,
  ),
  'home/iconCamera.svg': icon(camera, ink.text),
  'home/iconCreateChannel.svg': icon('M5 5h9l5 5v9H5zM12 10v6M9 13h6', ink.accent),
  'home/iconJoinChannel.svg': icon('M10 5H5v14h5M13 8l4 4-4 4M17 12H9', ink.accent),
  'home/iconPlus.svg': icon(plus, ink.muted),
  'home/imgFrame1.svg': icon(compass, ink.text),
  'home/imgFrame2.svg': icon(plus, ink.accent),
  'university/dialog-close.svg': icon(cross),
  'university/graduation-cap.svg': icon(cap, ink.accent),
};

/** Glyphs that pictures place on coloured ground. */
export const glyphs = {
  pad,
  speaker,
  people,
  trophy,
  bolt,
  compass,
  camera,
  cap,
  hash,
  plus,
  file,
  photo,
  smile,
  calendar,
  bell,
};
