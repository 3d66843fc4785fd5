import { rmSync } from 'node:fs';
import { setTimeout } from 'node:timers/promises';

/** Deletes a browser's folder, retrying because its last processes may still be writing to it. */
export async function removeFolder(path: string): Promise<void> {
  for (let tries = 1; ; tries += 1) {
    try {
      return rmSync(path, { recursive: true, force: true });
    } catch (error) {
      if (tries === 50) throw error;
      await setTimeout(100);
    }
  }
}
