/*
 * Draws the banner that invites users to verify as students: a faded campus picture, three drawn
 * figures and the text over them. The figures come from a small table of positions and colours,
 * and one SVG group is drawn for each entry.
 */
import { memo } from 'react';
import { Picture } from '../../kit/display/picture.tsx';

/**
 * Takes no props, so `memo` spares it from rendering again whenever the page does, for example on
 * each key typed in the search box. `isolate` keeps the negative z-index of the picture and the
 * figures inside the section, behind the text but above its background.
 */
export const UniversityBanner = memo(() => (
  <section
    aria-label="高校学生认证权益"
    className="group relative isolate flex aspect-1146/287 max-h-90 w-full flex-col justify-center overflow-hidden rounded-l bg-window px-10"
  >
    <Picture
      src="/images/university/default-campus.webp"
      className="absolute inset-y-0 right-0 -z-1 h-full w-1/2 object-cover opacity-70 mask-l-from-40%"
    />
    <Students />
    <h2 className="text-hero font-bold">认证学生身份，加入高校社区</h2>
    <p className="mt-2 text-lead text-accent">认识更多高校玩家，组队开黑更轻松</p>
    <p className="mt-5 text-note leading-relaxed text-muted">
      完成高校认证，即可解锁专属校友开黑社区，还能领取 ZOVO 联名礼包、
      <br />
      游戏加速卡、限定头像框及校园赛事直通资格，和同校玩家组队更默契，福利拿到手软！
    </p>
  </section>
));

/**
 * Later entries are painted over earlier ones, so the unscaled middle figure comes last to stand
 * in front. `place` is also the React key and must be unique.
 */
const STUDENTS = [
  { place: 'translate(58 62) rotate(-6) scale(.82)', gown: '#6a55d8', skin: '#e9b996' },
  { place: 'translate(232 62) rotate(6) scale(.82)', gown: '#e0793a', skin: '#d9a37e' },
  { place: 'translate(145 34)', gown: '#0f9aa5', skin: '#f3cbaa' },
];

/** Three students in caps and headsets. They extend below the banner's edge, so that they can animate upwards. */
function Students() {
  // Each figure is drawn around x = 0 and then moved by `place`. The middle gown runs from -58 to
  // 58, which becomes 87 to 203 of the 290 wide view box; its base at 180 + 34 = 214 lies below
  // the height of 190 and is cut off. The drawing sits 2 units below the banner and rises 1.5 on
  // hover, so that cut edge stays hidden.
  return (
    <svg
      aria-hidden="true"
      viewBox="0 0 290 190"
      className="absolute right-8 -bottom-2 -z-1 h-3/4 transition-transform duration-300 group-hover:-translate-y-1.5"
    >
      {STUDENTS.map(({ place, gown, skin }) => (
        <g key={place} transform={place} strokeLinecap="round">
          <path d="M-58 180c0-56 16-86 58-86s58 30 58 86z" fill={gown} />
          <path d="M-20 97 0 122l20-25" fill="none" stroke="#fff" strokeOpacity=".75" strokeWidth="5" />
          <rect x="-10" y="76" width="20" height="30" rx="10" fill={skin} />
          <circle cy="54" r="31" fill={skin} />
          <path d="M-32 48V24h64v24c-16-12-48-12-64 0" fill="#20222c" />
          <path d="M0 0l52 17L0 34l-52-17z" fill="#323646" />
          <path d="M0 17l40 5v20" fill="none" stroke="#f5a623" strokeWidth="2.5" />
          <path d="M-11 55v4M11 55v4M-7 69q7 6 14 0" fill="none" stroke="#20222c" strokeWidth="3.5" />
          <path d="M-33 50v14M33 50v14" stroke="#20222c" strokeWidth="11" />
          <path d="M-33 66q2 14 17 14" fill="none" stroke="#20222c" strokeWidth="3" />
          <circle cx="-15" cy="80" r="3.5" fill="#00d3dd" />
        </g>
      ))}
    </svg>
  );
}
