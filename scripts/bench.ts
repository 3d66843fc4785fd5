// Measures how fast and light the application is on this machine, on the stand-ins, and shows each figure beside its aim.
// npm run bench [NAME...] runs only those of scripts/bench/ that are named.
import { readdirSync } from 'node:fs';
import { pathToFileURL } from 'node:url';
import { build as bundle } from 'rolldown';
import type { Figure } from './bench/figure.ts';
import { build } from './builds.ts';
import { fail } from './steps.ts';
import { prepareSystem } from './system.ts';

await prepareSystem()
  .then(() => build({ standins: true }))
  .catch((error) => fail([error]));

const wanted = process.argv.slice(2);
const names = readdirSync('scripts/bench')
  .map((file) => file.replace(/\.ts$/, ''))
  .filter((name) => name !== 'figure' && (wanted.length === 0 || wanted.includes(name)));

const show = ({ name, value, unit, aim }: Figure) => {
  const number = (n: number) => Number(n.toPrecision(3)).toLocaleString('zh-CN');
  console.log(`${value <= aim ? '✓' : '!'} ${name}: ${number(value)} ${unit} (目标 ≤ ${number(aim)} ${unit})`);
};

for (const name of names) {
  const file = `${process.cwd()}/node_modules/.cache/bench/${name}-${process.pid}.mjs`;
  await bundle({
    input: `scripts/bench/${name}.ts`,
    platform: 'node',
    external: (id) => !id.startsWith('.') && !id.startsWith('/'),
    output: { file, format: 'esm', sourcemap: 'inline', codeSplitting: false },
    logLevel: 'warn',
  });
  console.log(`\n${name}`);
  try {
    const { measure } = (await import(pathToFileURL(file).href)) as { measure(): Promise<Figure[]> };
    for (const figure of await measure()) show(figure);
  } catch (error) {
    console.log(`  未能测量: ${error instanceof Error ? error.message : error}`);
  }
}
process.exit(0);
