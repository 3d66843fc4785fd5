import { rmSync } from 'node:fs';
import { setTimeout } from 'node:timers/promises';

/** Deletes a browser's folder, in which its last processes may still write for a moment. */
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
