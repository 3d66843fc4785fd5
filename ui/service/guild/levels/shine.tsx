/**
 * The light on what was earned or is rare: merit levels, short guild ids. It lies over its parent, which is `relative`
 * and clips it.
 */
export function Shine({
  strength: [bright, dim] = [0.24, 0.12],
}: {
  strength?: readonly [bright: number, dim: number];
}) {
  const white = (alpha: number) => `rgb(255 255 255 / ${alpha})`;
  const stripes = `${white(bright)} 14%, transparent 14% 24%, ${white(dim)} 24% 36%, transparent 36%`;
  return (
    <span
      aria-hidden="true"
      style={{ background: `linear-gradient(112deg, ${stripes})` }}
      className="zovo-vanity-id-shine pointer-events-none absolute inset-0 opacity-60"
    />
  );
}
