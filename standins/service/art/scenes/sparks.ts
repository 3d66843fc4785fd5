const FRAMES = 12;
const SPARKS = 28;

/** The frames of a loop in which sparks rise over a still SVG and fade. */
export const risingSparks = (still: string): string[] =>
  Array.from({ length: FRAMES }, (_, frame) => {
    const sparks = Array.from({ length: SPARKS }, (_, spark) => {
      const age = ((frame + spark * 5) % FRAMES) / FRAMES;
      const [x, y] = [2 + spark * 3.5, 100 - ((spark * 37) % 70) - age * 25];
      const opacity = Math.sin(age * Math.PI).toFixed(2);
      return `<circle cx="${x}%" cy="${y.toFixed(1)}%" r="${3 + (spark % 3) * 2}" fill="#ffe9b0" opacity="${opacity}"/>`;
    });
    return still.replace(/<\/svg>$/, `${sparks.join('')}</svg>`);
  });
