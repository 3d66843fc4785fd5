/**
 * The shine effect on merit levels and short guild ids. It overlays its parent, which must be `relative` and clip it.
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
