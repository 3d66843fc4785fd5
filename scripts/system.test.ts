/*
 * Checks which commands prepareSystem runs, and with which instructions it fails, on three kinds
 * of Linux machine. The mocks leave the fonts present, and Chromium, the compiler, openssl and ip
 * missing, so the cases differ just by user id and by whether apt-cache knows the headless shell.
 * The mocked run and runPackage record the commands, which are compared together with the
 * failure's message.
 */
import { expect, test, vi } from 'vitest';
import { run, runPackage } from './steps.ts';
import { prepareSystem } from './system.ts';

// Replaces the two functions that start processes; step, reasonOf and StepFailed stay real, so the
// expected messages pass through them.
vi.mock('./steps.ts', async (original) => ({ ...(await original<object>()), run: vi.fn(), runPackage: vi.fn() }));
vi.mock('playwright-core', () => ({ chromium: { executablePath: () => '/nowhere/chrome' } }));
vi.mock('node:fs', () => ({ existsSync: (path: string) => path.includes('fonts') }));

vi.stubEnv('STANDIN_CHROMIUM', undefined);

const APT = 'apt-get install -y --no-install-recommends';
const TOOLS = ['gcc libc6-dev', 'openssl', 'iproute2'];

test.each([
  {
    machine: 'Debian as root',
    user: 0,
    runs: ['apt-get update', ...['chromium chromium-headless-shell', ...TOOLS].map((names) => `${APT} ${names}`)],
    fails: undefined,
  },
  {
    machine: 'Ubuntu as root',
    user: 0,
    runs: ['apt-get update', 'install --no-shell --with-deps chromium', ...TOOLS.map((names) => `${APT} ${names}`)],
    fails: "Chromium can't be installed: no route to host",
  },
  {
    machine: 'Ubuntu as another user',
    user: 1000,
    runs: ['install --no-shell chromium'],
    fails: `Chromium can't be installed: it lacks libraries. To install them: npx playwright-core install-deps chromium
This machine lacks gcc, libc6-dev, openssl, iproute2. To install them:
  sudo apt-get update && sudo apt-get install gcc libc6-dev openssl iproute2`,
  },
])('installs on $machine what can be installed', async ({ machine, user, runs, fails }) => {
  const commands: string[] = [];
  vi.spyOn(process, 'getuid').mockReturnValue(user);
  // Starting the downloaded browser fails on all three machines, so Chromium counts as missing.
  // apt-cache answers on Debian alone, which sends Ubuntu to downloadChromium.
  vi.mocked(run).mockImplementation(async (command, args) => {
    if (command === 'apt-get') commands.push([command, ...args].join(' '));
    else if (command !== 'apt-cache' || machine.startsWith('Ubuntu')) throw new Error('error while loading libraries');
    return 'Package: chromium-headless-shell';
  });
  vi.mocked(runPackage).mockImplementation(async (_folder, args) => {
    commands.push(args.join(' '));
    // reasonOf has to pick "no route to host" out of these three lines.
    if (user === 0) throw new Error('Downloading\nError: no route to host\n    at download');
    return '';
  });
  const failure = await prepareSystem().catch(({ message }) => message);
  expect({ runs: commands, fails: failure }).toEqual({ runs, fails });
});
