// Measures how fast and light the application is on this machine, on the stand-ins, and shows each figure beside its aim.
// npm run bench [NAME...] runs only those of scripts/bench/ that are named.
import { fork } from 'node:child_process';
import { readdirSync } from 'node:fs';
import type { Figure } from './bench/figure.ts';
import { buildIfChanged } from './builds.ts';
import { bundleScript } from './bundle-script.mjs';
import { fail } from './steps.ts';
import { prepareSystem } from './system.ts';

await prepareSystem()
  .then(buildIfChanged)
  .catch((error) => fail([error]));

const wanted = process.argv.slice(2);
const names = readdirSync('scripts/bench')
  .flatMap((file) => /(.+)\.ts$/.exec(file)?.[1] ?? [])
  .filter(
    (name) =>
      !['figure', 'application', 'card-redraws'].includes(name) && (wanted.length === 0 || wanted.includes(name)),
  );

const show = ({ name, value, unit, aim }: Figure) => {
  const number = (n: number) => Number(n.toPrecision(3)).toLocaleString('en-US');
  if (aim === undefined) console.log(`  ${name}: ${number(value)} ${unit}`);
  else console.log(`${value <= aim ? '✓' : '!'} ${name}: ${number(value)} ${unit} (aim ≤ ${number(aim)} ${unit})`);
};

/** Reports the figures and exits explicitly: the measured application would only log a failure and keep running. */
const REPORT = `measure().then(
  (figures) => process.send(figures, () => process.exit()),
  (error) => { console.error(error); process.exit(1); });`;

/** Runs a measurement in its own process, since it may start the whole application. */
const measure = (file: string) =>
  new Promise<Figure[]>((resolve, reject) => {
    // Discard the application's log output.
    const child = fork(file, { execArgv: ['--enable-source-maps'], stdio: ['ignore', 'ignore', 'inherit', 'ipc'] });
    child.once('message', (figures) => resolve(figures as Figure[]));
    child.once('exit', (code) => reject(new Error(`its process ended (${code})`)));
  });

for (const name of names) {
  const file = await bundleScript(`scripts/bench/${name}.ts`, REPORT);
  console.log(`\n${name}`);
  try {
    for (const figure of await measure(file)) show(figure);
  } catch (error) {
    console.log(`  not measured: ${error instanceof Error ? error.message : error}`);
  }
}
process.exit(0);
