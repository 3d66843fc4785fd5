/** The push-to-talk key is captured system-wide, so an ordinary key alone could no longer be typed anywhere. */
export function isSafePttShortcut(shortcut: string): boolean {
  const [key, ...more] = shortcut.split('+').flatMap((part) => part.trim() || []);
  if (key === undefined || more.length > 0) return more.length > 0;
  return /^(f([1-9]|1\d|2[0-4])|printscreen|pause|scrolllock|numlock)$/i.test(key);
}
