// For tests that play random courses of events. The same seed always gives the same course.

export function seededRandom(seed: number) {
  let state = seed;
  /** From 0 up to, but not including, 1. */
  const random = (): number => {
    state = (state + 0x6d2b79f5) | 0;
    let mixed = Math.imul(state ^ (state >>> 15), state | 1);
    mixed ^= mixed + Math.imul(mixed ^ (mixed >>> 7), mixed | 61);
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 2 ** 32;
  };
  const any = <T>(of: readonly T[]) => of[Math.floor(random() * of.length)] as T;
  return { random, any };
}

/** Leaves out steps for as long as the course still breaks the rule. */
export async function shrinkCourse<Step>(
  course: Step[],
  breaks: (course: Step[]) => Promise<boolean>,
): Promise<Step[]> {
  for (let size = 2; size >= 1; size--) {
    for (let place = 0; place < course.length; place++) {
      const shorter = course.toSpliced(place, size);
      if (await breaks(shorter)) return shrinkCourse(shorter, breaks);
    }
  }
  return course;
}
