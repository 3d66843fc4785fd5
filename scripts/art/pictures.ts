// Every picture that the pages name, except line icons.
import {
  circle,
  coin,
  type Duo,
  dice,
  duos,
  ink,
  linear,
  listener,
  type Picture,
  picture,
  radial,
  rect,
  rings,
  scenery,
  wordmark,
} from './drawing.ts';
import { glyphs } from './icons.ts';
import { invitationRoom, rewardCard } from './invitations.ts';

const glyph = (name: keyof typeof glyphs, x: number, y: number, size: number, color: string = '#fff', width = 1.7) =>
  `<g transform="translate(${x - size / 2} ${y - size / 2}) scale(${size / 24})" fill="none" stroke="${color}" stroke-width="${width}" stroke-linecap="round" stroke-linejoin="round"><path d="${glyphs[name]}"/></g>`;

/** A coloured tile with a mark on it: games, items, tasks. */
function tile(size: number, duo: Duo, mark: string, radius = size * 0.22): Picture {
  const ground = linear(duos[duo]);
  const shine = radial(
    [
      [0, '#fff', 0.35],
      [1, '#fff', 0],
    ],
    [size * 0.25, size * 0.1, size * 0.9],
  );
  return picture(
    size,
    size,
    `<defs>${ground.def}${shine.def}</defs>`,
    rect(0, 0, size, size, radius, `fill="${ground.use}"`),
    rect(0, 0, size, size, radius, `fill="${shine.use}"`),
    mark,
  );
}
const marked = (size: number, duo: Duo, name: keyof typeof glyphs, color?: string) =>
  tile(size, duo, glyph(name, size / 2, size / 2, size * 0.6, color));

/** The games' own signs, each from its idea and not from its makers' marks. */
const gameMarks: Record<string, [Duo, string]> = {
  delta: ['green', '<path d="M64 26 100 94H28z"/><path d="M64 54v22M56 68l8 8 8-8"/>'],
  valorant: ['red', '<path d="M30 34l34 60M98 34 70 84M64 94h20"/><circle cx="64" cy="46" r="8"/>'],
  lol: ['violet', '<path d="M36 92 92 36M80 32h16v16M36 76l16 16M30 98l10-10"/><path d="M38 34l20 20"/>'],
  pubg: ['orange', '<circle cx="64" cy="64" r="30"/><path d="M64 22v22M64 84v22M22 64h22M84 64h22"/>'],
  apex: ['plum', '<path d="M24 96 64 30l40 66-24-16-16 16-16-16z"/>'],
  naraka: ['teal', '<path d="M40 98c40-10 50-40 46-70-20 4-44 22-46 70zM34 74l26 10"/>'],
};
const game = (name: string): Picture => {
  const [duo, mark] = gameMarks[name] as [Duo, string];
  return tile(
    128,
    duo,
    `<g fill="none" stroke="#fff" stroke-width="7" stroke-linecap="round" stroke-linejoin="round">${mark}</g>`,
  );
};

const cover = (width: number, height: number, duo: Duo, seed: number, ...extra: string[]) =>
  picture(width, height, scenery(width, height, duo, seed), ...extra);

function face(duo: Duo, mood: 'wave' | 'smile' | 'dots'): Picture {
  const ground = linear(duos[duo]);
  return picture(
    256,
    256,
    `<defs>${ground.def}</defs><rect width="256" height="256" fill="${ground.use}"/>`,
    listener(128, 138, 190, mood),
  );
}

/** At twice its size, for a picture that fills a window on a screen of any density. */
const sharp = ({ width, height, svg }: Picture): Picture => ({
  width: width * 2,
  height: height * 2,
  svg: svg.replace(`width="${width}" height="${height}"`, `width="${width * 2}" height="${height * 2}"`),
});

/** The window's dark room: somebody speaks at the left, friends sit around in the rings. */
function loginRoom(): Picture {
  const glow = radial(
    [
      [0, '#0d5a63', 1],
      [0.55, '#0c2b33', 0.9],
      [1, '#0c0d10', 0],
    ],
    [290, 340, 430],
  );
  const friends = [
    [112, 214, 58, 0.6],
    [446, 226, 50, 0.5],
    [88, 452, 46, 0.42],
    [424, 470, 62, 0.62],
    [262, 92, 36, 0.34],
  ].map(([x = 0, y = 0, size = 0, o = 0], place) => {
    const seat = circle(x, y, size * 0.78, `fill="#14343b" stroke="${ink.accent}" stroke-opacity=".4"`);
    return `<g opacity="${o}">${seat}${listener(x, y, size, place % 2 ? 'dots' : 'smile')}</g>`;
  });
  // The form stands there.
  const dusk = `<linearGradient id="dusk"><stop offset=".5" stop-color="#0d0e10" stop-opacity="0"/><stop offset=".66" stop-color="#0d0e10" stop-opacity=".94"/></linearGradient>`;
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

/** Nobody speaks for a while: the rings have gone grey, and the listener waits. */
const quietRoom = () => {
  const glow = radial(
    [
      [0, '#14656e', 0.9],
      [1, '#14656e', 0],
    ],
    [240, 160, 158],
  );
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
  const outlined = (path: string, fill: string, width = 3) =>
    `<path d="${path}" fill="${fill}" stroke="${deep}" stroke-width="${width}" stroke-linejoin="round"/>`;
  const mirrored = (half: string) => `${half}<g transform="matrix(-1 0 0 1 96 0)">${half}</g>`;

  const feathers = [
    'M30 40C18 40 8 34 2 22c-2 16 6 28 24 32z',
    'M30 50C20 52 12 49 6 42c0 12 8 21 24 22z',
    'M32 60c-8 4-14 4-20 0 3 10 11 15 24 13z',
  ];
  const wings = mirrored(feathers.map((feather) => outlined(feather, metal.use)).join(''));
  const sword =
    outlined('M8 12l11 2 52 56-7 7L12 23z', metal.use) + outlined('M58 78l18-18 4 4-7 7 11 11-5 5-11-11-6 6z', edge);
  const rays = Array.from({ length: 24 }, (_, i) => {
    const [reach, turn] = [i % 2 ? 37 : 47, (i * Math.PI) / 12];
    return `${(48 + reach * Math.sin(turn)).toFixed(1)} ${(50 - reach * Math.cos(turn)).toFixed(1)}`;
  });
  const crown = outlined('M31 23 27 4l11 8L48 0l10 12 11-8-4 19z', edge);
  const chevron = (y: number) => `M33 ${y}l15-12 15 12v9L48 ${y - 3}l-15 12z`;
  const star =
    'M48 31l5.600 12.200 13.400 1.500-10 9 2.800 13.100L48 60.200l-11.800 6.600L39 53.700l-10-9 13.400-1.500z';
  const marks = [[chevron(56)], [chevron(49), chevron(64)]][level - 1] ?? [star];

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

/** An invitation to do the first thing in an empty channel. */
const firstThing = (duo: Duo, name: keyof typeof glyphs) => {
  const [from] = duos[duo];
  const glow = radial(
    [
      [0, from, 0.55],
      [1, from, 0],
    ],
    [120, 80, 110],
  );
  return picture(
    240,
    160,
    `<defs>${glow.def}</defs><rect width="240" height="160" rx="12" fill="${ink.raised}"/><rect width="240" height="160" rx="12" fill="${glow.use}"/>`,
    rings(120, 80, 34, 14, 4, from),
    circle(120, 80, 30, `fill="${from}"`),
    glyph(name, 120, 80, 32),
  );
};

function gift(size: number, duo: Duo): Picture {
  return tile(
    size,
    duo,
    `<g transform="scale(${size / 24})" fill="none" stroke="#fff" stroke-width="1.500" stroke-linejoin="round" stroke-linecap="round"><path d="M5 10h14v9H5zM4 7h16v3H4zM12 7v12M12 7c-5 0-5-4-2.500-4S12 7 12 7c0 0 0-4 2.500-4S17 7 12 7"/></g>`,
  );
}

const inviteBanner = (): Picture => {
  const glow = radial(
    [
      [0, '#00a5ae', 1],
      [0.5, '#173b53', 1],
      [1, '#15161d', 1],
    ],
    [980, 60, 900],
  );
  const next = dice(7);
  const people = Array.from({ length: 9 }, (_, i) => {
    const [a] = Object.values(duos)[i % 6] as [string, string];
    const [x, y, r] = [
      620 + (i % 5) * 130 + next() * 40,
      130 + Math.floor(i / 5) * 190 + next() * 60,
      26 + next() * 18,
    ];
    return `${circle(x, y, r + 6, 'fill="none" stroke="#fff" stroke-opacity=".25"')}${circle(x, y, r, `fill="${a}"`)}<path d="M${x - r * 0.4} ${y}a${r * 0.4} ${r * 0.4} 0 0 0 ${r * 0.8} 0z" fill="#fff" opacity=".85"/>`;
  });
  return picture(
    1280,
    480,
    `<defs>${glow.def}</defs><rect width="1280" height="480" fill="${glow.use}"/>`,
    rings(880, 230, 90, 46, 8),
    ...people,
    listener(880, 230, 190, 'smile'),
  );
};

const energyRoom = () => {
  const glow = radial(
    [
      [0, '#7a4a10', 0.9],
      [0.5, '#2a2013', 0.9],
      [1, '#121212', 1],
    ],
    [600, 120, 800],
  );
  return picture(
    1200,
    760,
    `<defs>${glow.def}</defs><rect width="1200" height="760" fill="${glow.use}"/>`,
    rings(600, 150, 120, 60, 9, ink.gold),
  );
};

const taskIcon = (name: keyof typeof glyphs) =>
  picture(48, 48, rect(0, 0, 48, 48, 12, 'fill="#3a2c14"'), glyph(name, 24, 24, 28, '#ffc65c'));

const systemAvatar = () => {
  const ground = linear(['#10343a', '#0e4a52']);
  return picture(
    96,
    96,
    `<defs>${ground.def}</defs><rect width="96" height="96" fill="${ground.use}"/>`,
    rings(48, 48, 26, 8, 3),
    glyph('bell', 48, 48, 40, ink.accent),
  );
};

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

const slogan = () =>
  picture(
    300,
    32,
    `<text x="150" y="22" text-anchor="middle" font-family="HarmonyOS Sans SC, Microsoft YaHei UI, Noto Sans CJK SC, sans-serif" font-size="16" font-weight="600" letter-spacing="4" fill="${ink.muted}">一群人才叫开黑</text>`,
  );

/** A neutral mark for a partner's step: what it does, never whose it is. */
const partner = (duo: Duo, name: keyof typeof glyphs) => marked(96, duo, name);

/** Somebody listens, and the seats around stay empty. */
const nobody = () => {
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

const emptySchool = () =>
  picture(
    200,
    140,
    rings(100, 78, 34, 14, 4),
    `<g fill="none" stroke="${ink.muted}" stroke-width="3" stroke-linejoin="round" stroke-linecap="round"><path d="M52 112V74l48-26 48 26v38M40 112h120M88 112V92h24v20M66 84h12M122 84h12M100 48V30l14 5-14 5"/></g>`,
  );

const ribbon = () => {
  const red = linear(['#ff9a3c', '#f23f42'], 100);
  return picture(96, 32, `<defs>${red.def}</defs><path d="M0 0h96l-10 16 10 16H0z" fill="${red.use}"/>`);
};

const energyLogo = () =>
  picture(
    260,
    56,
    `<text x="0" y="42" font-family="HarmonyOS Sans SC, Microsoft YaHei UI, Noto Sans CJK SC, sans-serif" font-size="38" font-weight="800" font-style="italic" fill="#ffd27a">能量补给站</text>`,
  );

const dot = () =>
  picture(
    16,
    16,
    circle(8, 8, 4, `fill="${ink.gold}"`),
    circle(8, 8, 7, `fill="none" stroke="${ink.gold}" stroke-opacity=".4"`),
  );

export const pictures: Record<string, Picture> = {
  'logo-text.svg': picture(184, 64, wordmark()),
  'slogan.svg': slogan(),
  'logo.webp': logo(256),
  'logo.png': logo(256),
  'win-logo.png': logo(256),
  'default-avatar.png': face('steel', 'smile'),
  'login/bg.webp': loginRoom(),
  'channel/default-guild-cover.webp': cover(960, 420, 'teal', 3, rings(700, 170, 40, 34, 6)),
  'channel/icon-game-delta.svg': game('delta'),
  'channel/chat-empty-create-channel.png': firstThing('violet', 'hash'),
  'channel/chat-empty-invite-friend.png': firstThing('green', 'people'),
  'channel/chat-empty-energy-supply.png': firstThing('orange', 'bolt'),
  'chat/nobody.svg': nobody(),
  'chat/icons/icon-game-id.svg': marked(48, 'teal', 'pad'),
  'chat/icons/icon-server.svg': marked(48, 'violet', 'hash'),
  'chat/icons/icon-system-message.svg': systemAvatar(),
  'accelerator/default-game-cover.webp': cover(320, 426, 'violet', 11, glyph('pad', 160, 190, 120, '#ffffff')),
  'accelerator/icon-pp.svg': picture(
    72,
    24,
    `<g fill="none" stroke="${ink.muted}" stroke-width="2" stroke-linecap="round"><path d="M4 12h14M10 6l10 6-10 6"/></g><text x="28" y="17" font-family="Microsoft YaHei UI, Noto Sans CJK SC, sans-serif" font-size="13" font-weight="700" fill="${ink.muted}">加速</text>`,
  ),
  'discover/mock/bg-card.webp': cover(960, 320, 'red', 21),
  'discover/mock/game-icon.png': marked(128, 'steel', 'pad'),
  'home/imgImage8.png': game('delta'),
  'home/imgImage16.png': game('valorant'),
  'home/imgImage13.webp': game('lol'),
  'home/imgImage17.webp': game('pubg'),
  'home/imgImage14.png': game('apex'),
  'home/imgImage11.webp': game('naraka'),
  'home/imgEllipse111342.png': face('violet', 'smile'),
  'home/imgEllipse111344.png': face('orange', 'wave'),
  'home/imgEllipse111347.png': face('green', 'dots'),
  'home/imgRectangle240648003.webp': cover(640, 360, 'green', 31),
  'home/imgRectangle240648004.webp': cover(640, 360, 'violet', 32),
  'home/imgRectangle240648005.webp': cover(640, 360, 'orange', 33),
  'home/imgRectangle240648006.webp': cover(640, 360, 'plum', 34),
  'home/imgRectangle240648007.webp': cover(640, 360, 'red', 35),
  'home/user-popup-default-banner.svg': banner(),
  'invite/background.webp': inviteBanner(),
  'invite-reward/background.webp': invitationRoom(),
  'invite-reward/card.svg': rewardCard(),
  'maintenance.svg': quietRoom(),
  'energy-supply/bg.webp': energyRoom(),
  'energy-supply/logo.svg': energyLogo(),
  'energy-supply/icon-energy.svg': picture(48, 48, coin(24, 24, 48)),
  'energy-supply/icon-energy-coin.svg': picture(64, 64, coin(32, 32, 64)),
  'energy-supply/icon-card-energy.svg': picture(96, 96, coin(48, 48, 96)),
  'energy-supply/icon-energy-dot.svg': dot(),
  'energy-supply/item-placeholder.webp': gift(256, 'orange'),
  'energy-supply/tag-featured-bg.png': ribbon(),
  'energy-supply/icon-task-login.svg': taskIcon('calendar'),
  'energy-supply/icon-task-first-game.svg': taskIcon('pad'),
  'energy-supply/icon-task-join-room.svg': taskIcon('speaker'),
  'energy-supply/icon-task-three-games.svg': taskIcon('trophy'),
  'energy-supply/icon-task-create-room.svg': taskIcon('plus'),
  'energy-supply/icon-task-weekend.svg': taskIcon('smile'),
  'store/default-item.png': gift(128, 'violet'),
  'university/default-campus.webp': cover(720, 400, 'steel', 41),
  'university/default-logo.webp': marked(128, 'teal', 'cap'),
  'university/empty-school.svg': emptySchool(),
  'university/tencent-cloud-logo.png': partner('steel', 'camera'),
  'university/chsi-logo.webp': partner('teal', 'cap'),
  ...Object.fromEntries([1, 2, 3, 4, 5, 6].map((level) => [`merit-levels/merit-level-${level}.png`, merit(level)])),
};
