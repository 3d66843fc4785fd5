import { access, readdir } from 'node:fs/promises';
import { join } from 'node:path';

export const exists = (path: string): Promise<boolean> =>
  access(path).then(
    () => true,
    () => false,
  );

/** The game's own program among those at the top of its folder. */
export async function findExecutable(folder: string): Promise<string | undefined> {
  const entries = await readdir(folder).catch(() => []);
  const name = entries.find((entry) => entry.endsWith('.exe') && !/uninstall|setup/i.test(entry));
  return name && join(folder, name);
}
