// Makes the Windows installer in release/.
import { execSync } from 'node:child_process';
import { existsSync, readFileSync, rmSync } from 'node:fs';
import { build } from './builds.ts';
import { LIBRARY, packageObstacles } from './package-obstacles.ts';
import { settings } from './settings.ts';
import { fail, runPackage, StepFailed, step } from './steps.ts';

/** Has its own lock file, so that the normal install skips these packages. */
const TOOLS = 'scripts/installer';

const obstacles = packageObstacles(settings, existsSync(LIBRARY) ? readFileSync(LIBRARY) : undefined);
if (process.platform !== 'win32') obstacles.push('The installer can only be made on Windows.');
if (obstacles.length > 0) fail([new StepFailed(['Nothing was packaged:', ...obstacles].join('\n- '))]);

try {
  await step('Packaging tools', async () =>
    execSync('npm ci --no-fund --no-audit --loglevel=error', { cwd: TOOLS, stdio: 'inherit' }),
  );
  // Everything in dist/ goes into the installer, so remove the leftovers of earlier builds.
  rmSync('dist', { recursive: true, force: true });
  await build({ standins: false });
  const options = ['--win', '--x64', '--publish', 'never', '--config', 'electron-builder.json'];
  const env = { UPDATE_FEED_URL: settings.UPDATE_FEED_URL };
  await runPackage(`${TOOLS}/node_modules/electron-builder`, options, { env, live: true });
} catch (error) {
  fail([error]);
}
