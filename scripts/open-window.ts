// Opens Zovo in Electron, or where that can't run, in Chromium.
import { existsSync } from 'node:fs';
import { accelerationEnvironment, buildAccelerationLibrary } from './acceleration.ts';
import { spawnOwned } from './servers/processes.ts';
import { realService } from './settings.ts';
import { reasonOf, run, StepFailed, step } from './steps.ts';
import { hasChromium, prepareSystem } from './system.ts';

const isLinux = process.platform === 'linux';

/** The Electron binary, which is downloaded on first use. */
async function electronBinary(): Promise<string> {
  const ask = 'import("electron").then((m) => console.log("\\n" + m.default))';
  const path = (await run(process.execPath, ['-e', ask])).trim().split('\n').at(-1) ?? '';
  if (!existsSync(path)) throw new StepFailed(`${path} is missing`);
  return path;
}

/** A program that fails sooner can't run on this machine. */
const STARTING_MS = 10_000;

/** Runs the desktop process. Quitting Zovo ends this command as well; only a failure to start returns, as an error. */
export function runDesktop(program: string, args: string[], environment = {}): Promise<never> {
  const env = { ...process.env, ...(!realService && accelerationEnvironment()), ...environment };
  const start = Date.now();
  return new Promise((_resolve, reject) => {
    spawnOwned(program, args, { env, stdio: 'inherit' })
      .on('error', reject)
      .on('exit', (code, signal) => {
        if (code === 0 || Date.now() - start > STARTING_MS) process.exit(code ?? 1);
        reject(new StepFailed(`it failed with ${signal ?? `code ${code}`}, see above`));
      });
  });
}

async function openInElectron(): Promise<void> {
  const program = await step('Find Electron', electronBinary);
  // Its sandbox refuses root, and on some systems every user. Linux only previews Zovo.
  await runDesktop(program, [...(isLinux ? ['--no-sandbox'] : []), '.']);
}

async function openInChromium(): Promise<void> {
  await prepareSystem().catch(({ message }) => console.warn(`· ${message}`)); // Zovo runs without most of it
  if (!hasChromium()) throw new StepFailed('this machine has no Chromium');
  if (!accelerationEnvironment().ZOVO_ACCELERATION) await buildAccelerationLibrary(); // the compiler may be new
  const standins = ['--enable-source-maps', '--import', './dist-standins/register.js', 'dist/main.js'];
  await runDesktop(process.execPath, standins, { STANDIN_VISIBLE: '1' });
}

/** Fails if no window can be opened. */
export async function openWindow(): Promise<void> {
  if (isLinux && !process.env.DISPLAY) throw new StepFailed('this machine has no display');
  if (process.env.ZOVO_SHELL !== 'browser') {
    await openInElectron().catch((error) =>
      console.log(`· Electron is unavailable (${reasonOf(error)}): Zovo uses Chromium in its place.`),
    );
  }
  await openInChromium();
}
