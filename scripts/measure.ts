import { fork } from 'node:child_process';
import type { Figure } from './bench/figure.ts';
import { bundleScript } from './bundle-script.mjs';

/** Reports the figures and exits explicitly: the measured application would only log a failure and keep running. */
const REPORT = `measure().then(
  (figures) => process.send(figures, () => process.exit()),
  (error) => { console.error(error); process.exit(1); });`;

/** Runs the module's `measure` in its own process, since it may start the whole application. */
async function figuresOf(module: string): Promise<Figure[]> {
  const file = await bundleScript(module, REPORT);
  return new Promise((resolve, reject) => {
    const child = fork(file, {
      execArgv: ['--enable-source-maps'],
      // Discard the application's log output.
      stdio: ['ignore', 'ignore', 'inherit', 'ipc'],
      // JSON would turn NaN into null, which passes as 0.
      serialization: 'advanced',
    });
    child.once('message', (figures) => resolve(figures as Figure[]));
    child.once('exit', (code) => reject(new Error(`its process ended (${code})`)));
  });
}

/** The slowest of no times at all is -Infinity, which proves nothing. */
const isMet = ({ value, aim }: Figure) => aim === undefined || (Number.isFinite(value) && value <= aim);

function show(figure: Figure): void {
  const { name, value, unit, aim } = figure;
  const amount = (n: number) => `${Number(n.toPrecision(3)).toLocaleString('en-US')} ${unit}`.trimEnd();
  if (aim === undefined) console.log(`  ${name}: ${amount(value)}`);
  else console.log(`${isMet(figure) ? '✓' : '!'} ${name}: ${amount(value)} (aim ≤ ${amount(aim)})`);
}

/** Shows the module's figures. Returns whether all were measured and meet their aims. */
export async function measureAndShow(module: string): Promise<boolean> {
  try {
    const figures = await figuresOf(module);
    for (const figure of figures) show(figure);
    return figures.every(isMet);
  } catch (error) {
    console.log(`! not measured: ${error instanceof Error ? error.message : error}`);
    return false;
  }
}
