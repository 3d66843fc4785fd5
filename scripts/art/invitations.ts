// The invitation dialog's artwork: a dark room with one free seat.
import { dice } from '../../standins/service/art/dice.ts';
import { circle, coin, ink, linear, listener, type Picture, picture, radial, rect, rings } from './drawing.ts';

const FONT = 'HarmonyOS Sans SC, Microsoft YaHei UI, Noto Sans CJK SC, sans-serif';

/**
 * `y` is the baseline, not the top. The text is inserted unescaped, so it must not contain markup
 * characters.
 */
const lettering = (x: number, y: number, size: number, fill: string, text: string, rest = '') =>
  `<text x="${x}" y="${y}" font-family="${FONT}" font-size="${size}" fill="${fill}" ${rest}>${text}</text>`;

/** 788 x 825, at twice its size; the upper 262 hold the heading. */
export function invitationRoom(): Picture {
  // Centre of the room, shared by the light, the rings and the large listener; moving it moves all
  // three.
  const [x, y] = [560, 142];
  const light = radial(
    [
      [0, '#12808b', 1],
      [0.4, '#0f4651', 1],
      [0.75, '#142a33', 1],
      [1, ink.room, 1],
    ],
    [x, y, 520],
  );
  const title = linear(['#ffffff', '#8ff3f8'], 180);
  // Clear down to 20% of the height (165 of 825) and 94% dark from 36% (297), so the scene fades
  // out behind the heading.
  const floor = `<linearGradient id="floor" x2="0" y2="1"><stop offset=".2" stop-color="${ink.room}" stop-opacity="0"/><stop offset=".36" stop-color="${ink.room}" stop-opacity=".94"/><stop offset="1" stop-color="${ink.room}"/></linearGradient>`;

  const friends = [
    [430, 74, 54, 'smile'],
    [690, 66, 62, 'wave'],
    [402, 196, 42, 'dots'],
  ] as const;
  const seats = friends.map(([cx, cy, size, mood]) => {
    return `${circle(cx, cy, size * 0.74, `fill="#123a42" stroke="${ink.accent}" stroke-opacity=".7" stroke-width="1.5"`)}${listener(cx, cy, size, mood)}`;
  });
  const free = `${circle(708, 196, 62, `fill="${ink.accent}" opacity=".1"`)}${circle(708, 196, 42, `fill="#0f3037" stroke="${ink.accent}" stroke-width="2.5" stroke-dasharray="7 6" stroke-linecap="round"`)}<path d="M708 180v32M692 196h32" stroke="${ink.accent}" stroke-width="4.5" stroke-linecap="round"/>`;
  const { roll, pick } = dice(12);
  // The divisions turn whole rolls into fractions: radii of 0.7 to 2.3 and opacities of 0.25 to
  // 0.85.
  const sparks = Array.from({ length: 34 }, () =>
    circle(
      roll(300, 740),
      roll(0, 250),
      roll(7, 23) / 10,
      `fill="${pick(['#ffe08a', '#bff6f8'])}" opacity="${roll(25, 85) / 100}"`,
    ),
  );
  // The zero defaults only satisfy the type checker; each row has all four numbers.
  const coins = [
    [486, 38, 20, -18],
    [636, 30, 26, 22],
    [476, 232, 24, 14],
    [634, 214, 30, -16],
    [758, 122, 22, 30],
    [352, 128, 16, -24],
  ].map(([cx = 0, cy = 0, size = 0, turn = 0]) => coin(cx, cy, size, turn));

  // Order matters: light, rings and sparks lie under the floor's shade, while seats, coins and
  // lettering come after it and keep their full brightness.
  const drawn = picture(
    788,
    825,
    `<defs>${light.def}${title.def}${floor}</defs>`,
    rect(0, 0, 788, 825, 0, `fill="${light.use}"`),
    rings(x, y, 74, 30, 10),
    ...sparks,
    rect(0, 0, 788, 825, 0, 'fill="url(#floor)"'),
    ...seats,
    free,
    listener(x, y - 2, 126, 'smile'),
    ...coins,
    lettering(36, 128, 58, title.use, '邀请有礼', 'font-weight="700" letter-spacing="2"'),
    lettering(39, 168, 17, '#c5e9ec', '一个人能开局，一群人才叫开黑。'),
  );
  // Only the outer size doubles; the coordinates stay on the 788 by 825 grid. The replacement
  // looks for exactly this text, so it must match the size passed to `picture` above.
  return {
    width: 1576,
    height: 1650,
    svg: drawn.svg.replace('width="788" height="825"', 'width="1576" height="1650"'),
  };
}

/** The background of the invitation reward card, with a lit coin at the upper right. */
export function rewardCard(): Picture {
  const ground = linear(['#52390f', '#221c17'], 215);
  // Centred on the same point as the rings below, (148, 24), where it fades from 55% to nothing.
  const light = radial(
    [
      [0, '#ffc65c', 0.55],
      [1, '#ffc65c', 0],
    ],
    [148, 24, 84],
  );
  // This string opens the clipped group and the later `</g>` closes it, so the parts between them
  // must stay in place. The border follows outside the clip, inset by half a unit with radius 9.5,
  // which keeps its one-unit stroke inside the card.
  return picture(
    174,
    108,
    `<defs>${ground.def}${light.def}<clipPath id="card"><rect width="174" height="108" rx="10"/></clipPath></defs><g clip-path="url(#card)">`,
    rect(0, 0, 174, 108, 0, `fill="${ground.use}"`),
    rect(0, 0, 174, 108, 0, `fill="${light.use}"`),
    rings(148, 24, 29, 12, 3, ink.gold),
    '</g>',
    rect(0.5, 0.5, 173, 107, 9.5, 'fill="none" stroke="#ffc65c" stroke-opacity=".3"'),
  );
}
