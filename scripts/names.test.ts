/*
 * Runs the real script runner with an unknown name, which must appear in the error output.
 */
import { execFile } from 'node:child_process';
import { promisify } from 'node:util';
import { expect, test } from 'vitest';

/**
 * Rejects on a nonzero exit code, with the code and the output on the error.
 */
const run = promisify(execFile);

test.each(['screenshots', 'bench', 'art'])('npm run %s fails for a name that matches nothing', async (script) => {
  const ended = run(process.execPath, ['scripts/run.mjs', script, 'nowhere']);
  await expect(ended).rejects.toMatchObject({ code: 1, stderr: expect.stringContaining('nowhere') });
});
