/*
 * Builds the table of the application's larger artwork, from file path to SVG picture, once as the
 * module loads. Small helpers return SVG fragments, and `picture` joins them in paint order into a
 * document of fixed size. Gradients come as pairs: `def` has to be placed in the picture's `defs`,
 * and `use` is the fill that refers to it. Artwork shown large goes through `sharp`, which doubles
 * the outer size and leaves the coordinates alone. The drawings from the neighbouring modules are
 * only given their paths here.
 */
import * as kit from '../../ui/kit/display/icons.ts';
import {
  circle,
  coin,
  type Duo,
  duos,
  ink,
  linear,
  listener,
  type Picture,
  picture,
  radial,
  rect,
  rings,
  wordmark,
} from './drawing.ts';
import { energyDot, energyLogo, energyRoom, ribbon } from './energy-station.ts';
import { fullBattery, newChannel, twoFriends } from './first-steps.ts';
import { type Glyph, pathOf, STILL_CAMERA } from './icons.ts';
import { invitationRoom, rewardCard } from './invitations.ts';

/**
 * Centres the 24-unit icon box on (x, y). Size 40 at (48, 48) becomes a shift to (28, 28) and a
 * scale of 1.67. The stroke scales along, so a width of 1.7 is drawn about 2.8 wide.
 */
const glyph = (name: Glyph, x: number, y: number, size: number, color: string = '#fff', width = 1.7) =>
  `<g transform="translate(${x - size / 2} ${y - size / 2}) scale(${size / 24})" fill="none" stroke="${color}" stroke-width="${width}" stroke-linecap="round" stroke-linejoin="round"><path d="${pathOf(name)}"/></g>`;

/** A coloured tile with a mark on it: games, items, tasks. */
function tile(size: number, duo: Duo, mark: string, radius = size * 0.22): Picture {
  const ground = linear(duos[duo]);
  // A highlight near the upper left corner, fading from 35% white to nothing. All measures are
  // shares of the size, so tiles of 48 and 96 look alike.
  const shine = radial(
    [
      [0, '#fff', 0.35],
      [1, '#fff', 0],
    ],
    [size * 0.25, size * 0.1, size * 0.9],
  );
  // The same rounded square is painted twice, since the shine is translucent and needs the
  // coloured ground beneath it.
  return picture(
    size,
    size,
    `<defs>${ground.def}${shine.def}</defs>`,
    rect(0, 0, size, size, radius, `fill="${ground.use}"`),
    rect(0, 0, size, size, radius, `fill="${shine.use}"`),
    mark,
  );
}
/**
 * The mark takes 60% of the tile: 28.8 units on a tile of 48. Without a colour, `glyph` falls back
 * to white.
 */
const marked = (size: number, duo: Duo, name: Glyph, color?: string) =>
  tile(size, duo, glyph(name, size / 2, size / 2, size * 0.6, color));

function defaultAvatar(): Picture {
  const ground = linear(duos.steel);
  return picture(
    256,
    256,
    `<defs>${ground.def}</defs><rect width="256" height="256" fill="${ground.use}"/>`,
    listener(128, 138, 190, 'smile'),
  );
}

/** At twice its size, for a picture that fills a window on a screen of any density. */
const sharp = ({ width, height, svg }: Picture): Picture => ({
  width: width * 2,
  height: height * 2,
  svg: svg.replace(`width="${width}" height="${height}"`, `width="${width * 2}" height="${height * 2}"`),
});

/** The login window's artwork: a dark room with a speaker at the left, and friends in the sound rings. */
function loginRoom(): Picture {
  // Fades to nothing at its rim, so it blends into the flat background under it. Its centre is
  // also that of the rings.
  const glow = radial(
    [
      [0, '#0d5a63', 1],
      [0.55, '#0c2b33', 0.9],
      [1, '#0c0d10', 0],
    ],
    [290, 340, 430],
  );
  // Each row is x, y, size and opacity. The position in the list picks the mood: the second and
  // fourth friends get dots, the others smile.
  const friends = [
    [112, 214, 58, 0.6],
    [446, 226, 50, 0.5],
    [88, 452, 46, 0.42],
    [424, 470, 62, 0.62],
    [262, 92, 36, 0.34],
  ].map(([x = 0, y = 0, size = 0, o = 0], place) => {
    // The seat is drawn before its listener, and both sit in one group so that the opacity fades
    // them together.
    const seat = circle(x, y, size * 0.78, `fill="#14343b" stroke="${ink.accent}" stroke-opacity=".4"`);
    return `<g opacity="${o}">${seat}${listener(x, y, size, place % 2 ? 'dots' : 'smile')}</g>`;
  });
  // Darkens the right side, behind the login form.
  const dusk = `<linearGradient id="dusk"><stop offset=".5" stop-color="#0d0e10" stop-opacity="0"/><stop offset=".66" stop-color="#0d0e10" stop-opacity=".94"/></linearGradient>`;
  // The dusk is painted last because it has to cover rings and friends too. It starts at half the
  // width (440) and reaches its full 94% at about 581. The finished file measures 1760 by 1200.
  return sharp(
    picture(
      880,
      600,
      `<defs>${glow.def}${dusk}</defs><rect width="880" height="600" fill="#0d0e10"/><rect width="880" height="600" fill="${glow.use}"/>`,
      rings(290, 340, 96, 36, 9),
      ...friends,
      listener(290, 336, 168),
      rect(0, 0, 880, 600, 0, 'fill="url(#dusk)"'),
    ),
  );
}

/** A silent room: grey rings around a waiting listener. */
const quietRoom = () => {
  const glow = radial(
    [
      [0, '#14656e', 0.9],
      [1, '#14656e', 0],
    ],
    [240, 160, 158],
  );
  // The muted colour passed to `rings` makes them grey, and the glow behind shares their centre.
  return picture(
    480,
    320,
    `<defs>${glow.def}</defs><rect width="480" height="320" fill="${glow.use}"/>`,
    rings(240, 160, 80, 20, 4, ink.muted),
    listener(240, 158, 132, 'dots'),
  );
};

/** From a recruit's shield to one with wings, crown and halo; each in the colours of its level's badge. */
function merit(level: number): Picture {
  // Picks the row for the level, counted from 1. The cast hides a missing row from the compiler,
  // so a level outside 1 to 6 would throw while destructuring.
  const [edge, light, dark, deep] = [
    ['#e6fbff', '#4fd0ff', '#0b86cf', '#07446e'],
    ['#e3ebff', '#7aa6ff', '#2f4df0', '#17237a'],
    ['#fff0da', '#ffb070', '#f0660f', '#7a2a04'],
    ['#ffe4d6', '#ff8460', '#d92b18', '#6b0d0a'],
    ['#ffe23f', '#d067ff', '#7a1df0', '#36087c'],
    ['#ffe23f', '#e27bff', '#8a1bea', '#36087c'],
  ][level - 1] as [string, string, string, string];
  const body = linear([light, dark], 165);
  const metal = linear(['#fff', edge], 180);
  // Outlines every part in the level's deepest colour, which ties shield, wings, swords and crown
  // together.
  const outlined = (path: string, fill: string, width = 3) =>
    `<path d="${path}" fill="${fill}" stroke="${deep}" stroke-width="${width}" stroke-linejoin="round"/>`;
  // Draws the half as given and again flipped about the middle of the 96 grid: x becomes 96 - x,
  // so 30 lands on 66. Only the left side needs paths.
  const mirrored = (half: string) => `${half}<g transform="matrix(-1 0 0 1 96 0)">${half}</g>`;

  const feathers = [
    'M30 40C18 40 8 34 2 22c-2 16 6 28 24 32z',
    'M30 50C20 52 12 49 6 42c0 12 8 21 24 22z',
    'M32 60c-8 4-14 4-20 0 3 10 11 15 24 13z',
  ];
  const wings = mirrored(feathers.map((feather) => outlined(feather, metal.use)).join(''));
  // Blade and hilt of one sword, running from upper left to lower right; mirroring it gives the
  // crossed pair.
  const sword =
    outlined('M8 12l11 2 52 56-7 7L12 23z', metal.use) + outlined('M58 78l18-18 4 4-7 7 11 11-5 5-11-11-6 6z', edge);
  // Twenty-four points around (48, 50), 15 degrees apart, alternately 47 and 37 away, which makes
  // a star of twelve tips. The first is `48.0 3.0` at the top, the second `57.6 14.3`.
  const rays = Array.from({ length: 24 }, (_, i) => {
    const [reach, turn] = [i % 2 ? 37 : 47, (i * Math.PI) / 12];
    return `${(48 + reach * Math.sin(turn)).toFixed(1)} ${(50 - reach * Math.cos(turn)).toFixed(1)}`;
  });
  const crown = outlined('M31 23 27 4l11 8L48 0l10 12 11-8-4 19z', edge);
  // `y` is the height of the upper outer corners. With 56 the tip rises to 44 and the band is 9
  // thick at its ends.
  const chevron = (y: number) => `M33 ${y}l15-12 15 12v9L48 ${y - 3}l-15 12z`;
  const star =
    'M48 31l5.600 12.200 13.400 1.500-10 9 2.800 13.100L48 60.200l-11.800 6.600L39 53.700l-10-9 13.400-1.500z';
  // Level 1 gets one chevron and level 2 gets two; from level 3 the lookup finds nothing and falls
  // back to the star.
  const marks = [[chevron(56)], [chevron(49), chevron(64)]][level - 1] ?? [star];

  // Rays, swords and wings come before the shield so that they show from behind it, and the crown
  // comes after so that it sits on top. Levels 1 and 2 are enlarged by 1.14 about (48, 51); the
  // shifts before and after the scale keep that point fixed. For the others the transform is empty
  // and changes nothing.
  return sharp(
    picture(
      96,
      96,
      `<defs>${body.def}${metal.def}</defs>`,
      // The first two have no wings or swords, and fill their place alone.
      `<g transform="${level < 3 ? 'translate(48 51) scale(1.14) translate(-48 -51)' : ''}">`,
      level === 6 ? outlined(`M${rays.join('L')}z`, '#ffb52e') : '',
      level === 4 ? mirrored(sword) : '',
      level === 3 || level === 5 ? wings : '',
      outlined('M48 12 76 22v28c0 20-14 32-28 40-14-8-28-20-28-40V22z', metal.use),
      `<path d="M48 19 70 27v23c0 16-11 26-22 33-11-7-22-17-22-33V27z" fill="${body.use}"/>`,
      `<path d="M48 19v64c-11-7-22-17-22-33V27z" fill="#fff" opacity=".2"/>`,
      ...marks.map(
        (mark) =>
          `<path d="${mark}" fill="#fff" stroke="${deep}" stroke-opacity=".55" stroke-width="2" stroke-linejoin="round"/>`,
      ),
      level > 4 ? crown : '',
      '</g>',
    ),
  );
}

const systemAvatar = () => {
  const ground = linear(['#10343a', '#0e4a52']);
  return picture(
    96,
    96,
    `<defs>${ground.def}</defs><rect width="96" height="96" fill="${ground.use}"/>`,
    rings(48, 48, 26, 8, 3),
    glyph(kit.BellIcon, 48, 48, 40, ink.accent),
  );
};

/**
 * Every measure derives from the size, so the logo can be drawn at any size without other changes.
 * The listener sits slightly below the middle, at 53%.
 */
const logo = (size: number) => {
  const ground = radial(
    [
      [0, '#14656e', 1],
      [1, '#0b1215', 1],
    ],
    [size / 2, size * 0.4, size * 0.75],
  );
  return picture(
    size,
    size,
    `<defs>${ground.def}</defs>`,
    rect(0, 0, size, size, size * 0.23, `fill="${ground.use}"`),
    listener(size / 2, size * 0.53, size * 0.82),
  );
};

const banner = () => {
  const ground = linear(['#1c6f7a', '#2a2350'], 120);
  return picture(
    320,
    120,
    `<defs>${ground.def}</defs><rect width="320" height="120" fill="${ground.use}"/>`,
    rings(250, 40, 18, 18, 6, '#bff6f8'),
  );
};

/**
 * The text stays live text rather than outlines, so its look depends on which listed font the
 * renderer finds. The middle anchor at 150 centres it in the 300 width.
 */
const slogan = () =>
  picture(
    300,
    32,
    `<text x="150" y="22" text-anchor="middle" font-family="HarmonyOS Sans SC, Microsoft YaHei UI, Noto Sans CJK SC, sans-serif" font-size="16" font-weight="600" letter-spacing="4" fill="${ink.muted}">一群人才叫开黑</text>`,
  );

/** A neutral icon for a step handled by a third party: it shows the function, never the brand. */
const partner = (duo: Duo, name: Glyph) => marked(96, duo, name);

/** A listener surrounded by empty seats. */
const nobody = () => {
  // The dashed outline with nothing inside is what marks the seat as free.
  const seat = (x: number, y: number, size: number) =>
    circle(x, y, size, `fill="${ink.raised}" stroke="${ink.muted}" stroke-opacity=".5" stroke-dasharray="4 5"`);
  return picture(
    240,
    150,
    rings(120, 76, 38, 13, 3, ink.muted),
    seat(34, 62, 17),
    seat(208, 48, 20),
    seat(196, 120, 14),
    `<g opacity=".8">${listener(120, 76, 62, 'dots')}</g>`,
  );
};

/**
 * The keys are paths whose extension may be webp or png, while the values hold SVG. The merit
 * entries at the end come from the list of levels; a further level needs a number there and a
 * colour row in `merit`.
 */
export const pictures: Record<string, Picture> = {
  'logo-text.svg': picture(184, 64, wordmark()),
  'slogan.svg': slogan(),
  'logo.webp': logo(256),
  'logo.png': logo(256),
  'win-logo.png': logo(256),
  'default-avatar.png': defaultAvatar(),
  'login/bg.webp': loginRoom(),
  'channel/chat-empty-create-channel.png': newChannel(),
  'channel/chat-empty-invite-friend.png': twoFriends(),
  'channel/chat-empty-energy-supply.png': fullBattery(),
  'chat/nobody.svg': nobody(),
  'chat/icons/icon-game-id.svg': marked(48, 'teal', kit.GamepadIcon),
  'chat/icons/icon-server.svg': marked(48, 'violet', kit.HashIcon),
  'chat/icons/icon-system-message.svg': systemAvatar(),
  'accelerator/icon-pp.svg': picture(
    72,
    24,
    `<g fill="none" stroke="${ink.muted}" stroke-width="2" stroke-linecap="round"><path d="M4 12h14M10 6l10 6-10 6"/></g><text x="28" y="17" font-family="Microsoft YaHei UI, Noto Sans CJK SC, sans-serif" font-size="13" font-weight="700" fill="${ink.muted}">加速</text>`,
  ),
  'home/user-popup-default-banner.svg': banner(),
  'invite-reward/background.webp': invitationRoom(),
  'invite-reward/card.svg': rewardCard(),
  'maintenance.svg': quietRoom(),
  'energy-supply/bg.webp': energyRoom(),
  'energy-supply/logo.svg': energyLogo(),
  'energy-supply/icon-energy.svg': picture(48, 48, coin(24, 24, 48)),
  'energy-supply/icon-energy-coin.svg': picture(64, 64, coin(32, 32, 64)),
  'energy-supply/icon-card-energy.svg': picture(96, 96, coin(48, 48, 96)),
  'energy-supply/icon-energy-dot.svg': energyDot(),
  'energy-supply/tag-featured-bg.png': ribbon(),
  'energy-supply/icon-task-login.svg': marked(50, 'teal', kit.CalendarIcon),
  'energy-supply/icon-task-first-game.svg': marked(50, 'violet', kit.GamepadIcon),
  'energy-supply/icon-task-join-room.svg': marked(50, 'green', kit.HeadphonesIcon),
  'energy-supply/icon-task-three-games.svg': marked(50, 'orange', kit.TrophyIcon),
  'energy-supply/icon-task-create-room.svg': marked(50, 'violet', kit.FlagIcon),
  'energy-supply/icon-task-weekend.svg': marked(50, 'orange', kit.GiftIcon),
  'university/tencent-cloud-logo.png': partner('steel', STILL_CAMERA),
  'university/chsi-logo.webp': partner('teal', kit.SchoolIcon),
  ...Object.fromEntries([1, 2, 3, 4, 5, 6].map((level) => [`merit-levels/merit-level-${level}.png`, merit(level)])),
};
