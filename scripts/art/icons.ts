// Line icons as files, for pages that reference them by URL. The paths come from the kit.
import * as kit from '../../ui/kit/display/icons.ts';
import { ink, type Picture } from './drawing.ts';

/** An icon of the kit, or the path of one that exists only as a file. */
export type Glyph = typeof kit.CloseIcon | string;

/**
 * Calls a kit icon as a plain function with empty props and reads `d` from the one child of the
 * element it returns. An icon with several children would give an array there and the lookup would
 * throw. A string comes back unchanged, so a caller can also append strokes to a kit path.
 */
export const pathOf = (glyph: Glyph): string => (typeof glyph === 'string' ? glyph : glyph({}).props.children.props.d);

/**
 * The second subpath is the lens: two half circles of radius 3.2, from (12, 16.5) up to (12, 10.1)
 * and back. As a string it passes straight through `pathOf`.
 */
export const STILL_CAMERA =
  'M5 8h3l1.5-2.5h5L16 8h3a1 1 0 0 1 1 1v9a1 1 0 0 1-1 1H5a1 1 0 0 1-1-1V9a1 1 0 0 1 1-1M12 16.5a3.2 3.2 0 1 0 0-6.4 3.2 3.2 0 0 0 0 6.4';

/**
 * The colour is written into the file because an SVG loaded by URL does not inherit the page's
 * text colour. The path goes into the attribute unescaped, so it must not hold a double quote.
 */
const icon = (glyph: Glyph, color: string = ink.muted): Picture => ({
  width: 24,
  height: 24,
  svg: `<svg xmlns="http://www.w3.org/2000/svg" width="24" height="24" viewBox="0 0 24 24" fill="none" stroke="${color}" stroke-width="1.7" stroke-linecap="round" stroke-linejoin="round"><path d="${pathOf(glyph)}"/></svg>`,
});

/**
 * Joins folder and name into the key: `channel` and `icon-edit-cover` give
 * `channel/icon-edit-cover.svg`. Leaving out the colour passes undefined on, which selects the
 * muted default of `icon`.
 */
const named = (folder: string, icons: Record<string, Glyph>, color?: string) =>
  Object.fromEntries(Object.entries(icons).map(([name, glyph]) => [`${folder}/${name}.svg`, icon(glyph, color)]));

/**
 * Groups share one colour, and an icon that needs its own stands as a single entry. A stroke added
 * to a kit path begins with a capital M: a relative `m` would start from wherever the kit path
 * ended. If a key occurs twice, the later entry wins.
 */
export const icons: Record<string, Picture> = {
  ...named('channel', {
    'icon-calendar': kit.CalendarIcon,
    'icon-category-expand': kit.ChevronDownIcon,
    'icon-dropdown-menu': kit.ChevronDownIcon,
    'icon-edit-cover': STILL_CAMERA,
    'icon-mark-read': 'm3 13 4 4 8-9M11 16l1 1 9-9',
    'icon-recruit': kit.UserPlusIcon,
    'icon-text-channel': kit.HashIcon,
    'icon-trophy': kit.TrophyIcon,
  }),
  'channel/icon-pinned.svg': icon(kit.PinIcon, ink.accent),
  ...named('chat/icons', {
    'icon-audio': kit.SpeakerIcon,
    'icon-bold': kit.BoldIcon,
    'icon-close': kit.CloseIcon,
    'icon-close-new': kit.CloseIcon,
    'icon-code': kit.CodeIcon,
    'icon-code-block': kit.CodeBlockIcon,
    'icon-divider': kit.DividerIcon,
    'icon-download': kit.DownloadIcon,
    'icon-file': kit.FileIcon,
    'icon-heading': kit.HeadingIcon,
    'icon-input-close': kit.CloseIcon,
    'icon-input-reply': kit.ReplyIcon,
    'icon-insert-image': kit.ImageIcon,
    'icon-italic': kit.ItalicIcon,
    'icon-link': kit.LinkIcon,
    'icon-minimize': kit.CollapseIcon,
    'icon-notification-bell': kit.BellIcon,
    'icon-palette': kit.PaletteIcon,
    'icon-photo': 'M4 9V4h5M20 9V4h-5M4 15v5h5M20 15v5h-5',
    'icon-plus': kit.PlusIcon,
    'icon-plus-circle': kit.PlusCircleIcon,
    'icon-smiley': kit.SmileIcon,
    'icon-strikethrough': kit.StrikethroughIcon,
    'icon-toolbar-emoji': kit.ReplyIcon,
    'icon-toolbar-more': kit.MoreIcon,
    'icon-toolbar-smiley': kit.SmileIcon,
    'icon-underline': 'M7 4v7a5 5 0 0 0 10 0V4M6 20h12',
    'icon-upload-file': `${pathOf(kit.FileIcon)}M12 18v-6M9.5 14.5 12 12l2.5 2.5`,
    'icon-upload-image': kit.ImageIcon,
  }),
  'chat/icons/icon-invite-expired.svg': icon(`${pathOf(kit.ClockIcon)}M5.5 5.5l13 13`, '#6b6f77'),
  'discover/icon-user.svg': icon(kit.UsersIcon),
  'discover/icon-all.svg': icon(kit.GamepadIcon, ink.accent),
  ...named(
    'energy-supply',
    { 'icon-close': kit.CloseIcon, 'icon-refresh': kit.RefreshIcon, 'icon-energy-detail': kit.OrderIcon },
    ink.text,
  ),
  'home/icon-accelerator-default.svg': icon(kit.BoltIcon),
  'home/icon-accelerator-active.svg': icon(kit.BoltIcon, ink.accent),
  'home/icon-crown.svg': icon(kit.CrownIcon, ink.gold),
  'home/icon-energy-badge.svg': icon(`${pathOf(kit.ShieldIcon)}M12.5 7.5 9.5 12h5l-3 4.5`, ink.gold),
  'home/iconCamera.svg': icon(STILL_CAMERA, ink.text),
  'home/iconCreateChannel.svg': icon('M5 5h9l5 5v9H5zM12 10v6M9 13h6', ink.accent),
  'home/iconJoinChannel.svg': icon(kit.ExitIcon, ink.accent),
  'home/iconPlus.svg': icon(kit.PlusIcon),
  'home/imgFrame1.svg': icon(kit.CompassIcon, ink.text),
  'home/imgFrame2.svg': icon(kit.PlusIcon, ink.accent),
  'university/dialog-close.svg': icon(kit.CloseIcon),
  'university/graduation-cap.svg': icon(kit.SchoolIcon, ink.accent),
};
