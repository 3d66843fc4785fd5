// The built detection workers, run against this computer's real processes.
import { spawn } from 'node:child_process';
import { copyFileSync, mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, test, vi } from 'vitest';
import type { DetectedActivity } from '../bridge/payloads.ts';
import { ActivityMonitor } from '../web/main/activity/activity-monitor.ts';

test('a game is detected while it runs', async () => {
  vi.spyOn(console, 'log').mockReturnValue();
  const folder = mkdtempSync(join(tmpdir(), 'game-'));
  const program = join(folder, 'Night Market.exe');
  copyFileSync('/bin/sleep', program);
  const game = spawn(program, ['60']);
  const reports: (DetectedActivity | null)[] = [];
  const monitor = new ActivityMonitor((activity) => reports.push(activity));
  /** Triggers a scan on every poll, in case a worker was too slow on a busy machine. */
  const latest = () => {
    monitor.handleResume();
    return reports.at(-1);
  };
  try {
    monitor.start([{ gameId: '1', gameName: '夜市', processNames: ['Other.exe', 'night market.EXE'] }]);
    await expect.poll(latest, { interval: 200 }).toEqual({ type: 'playing', name: '夜市' });
    game.kill();
    await expect.poll(latest, { interval: 200 }).toBeNull();
  } finally {
    monitor.stop();
    game.kill();
    rmSync(folder, { recursive: true });
  }
});
