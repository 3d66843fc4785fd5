// The artwork of the energy supply station.
import { at, box, fade, glow, sparkle, turned, words } from '../../standins/service/art/svg.ts';
import { controller, gift, headset } from '../../standins/service/art/things/goods.ts';
import { circle, coin, ink, linear, picture, rings, wordmark } from './drawing.ts';

/** Only the upper 350 px stay free of the task panel. It is taller than any window, so that it is never enlarged. */
export const energyRoom = () =>
  picture(
    1280,
    1440,
    box(0, 0, 1280, 1440, '#000'),
    glow(880, 200, 400, '#00a5ae'),
    glow(420, 160, 420, '#12305a'),
    rings(880, 204, 104, 30, 7),
    glow(880, 204, 190, ink.gold),
    at(706, 250, 0.42, turned(-14, ...gift('#f0562f'))),
    at(1062, 252, 0.46, turned(14, ...controller('#7b5cf7'))),
    at(1040, 118, 0.28, turned(18, ...headset('#2aa7b8'))),
    coin(880, 200, 176, -8),
    coin(738, 120, 46, -24),
    coin(1160, 170, 32, 20),
    coin(606, 290, 26, 12),
    sparkle(792, 96, 10),
    sparkle(980, 286, 8, '#bffaff'),
    sparkle(664, 156, 7, '#ffe9a3'),
    words('能量补给站', 168, 178, 68, '#fff', 'start'),
    words('开黑攒能量，好礼随心换', 172, 246, 24, '#8fe9ee', 'start'),
    box(0, 340, 1280, 240, fade('#00000000', '#000000')),
    box(0, 579, 1280, 861, '#000'),
  );

/**
 * The wordmark takes the first 184 px, and the words start at 204, after a gap of 20.
 */
export const energyLogo = () => picture(350, 64, wordmark(), words('补给站', 204, 31, 42, ink.accent, 'start'));

/**
 * The pale disc fills all 28 px. The coin's outline ends 11.4 * 23 / 24, about 10.9 px, from the
 * centre, so a halo of some 3 px remains around it.
 */
export const energyDot = () =>
  picture(28, 28, circle(14, 14, 14, `fill="${ink.accent}" opacity=".3"`), coin(14, 14, 23));

export function ribbon() {
  const red = linear(['#e8590c', '#d9292d'], 100);
  // The gradient's definition has to be in the same SVG as the path that refers to it. The right
  // edge slants from 168 at the top to 150 at y 54 and then curves in to 124 at the bottom.
  return picture(168, 72, `<defs>${red.def}</defs><path d="M0 0h168l-18 54q-6 18-26 18H0z" fill="${red.use}"/>`);
}
