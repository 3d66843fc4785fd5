/** The result of `work`, or undefined if it throws: `attempt(() => sessionStorage.getItem(key))` */
export function attempt<T>(work: () => T): T | undefined {
  try {
    return work();
  } catch {
    return undefined;
  }
}
