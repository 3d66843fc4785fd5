// Measures how fast and light the application is on this machine, on the stand-ins, and shows each figure beside its aim.
// npm run bench [NAME...] runs only those of scripts/bench/ that are named. Fails if a figure misses its aim.
import { readdirSync } from 'node:fs';
import { buildIfChanged } from './builds.ts';
import { measureAndShow } from './measure.ts';
import { fail, StepFailed } from './steps.ts';
import { prepareSystem } from './system.ts';

const SHARED = ['application', 'card-redraws', 'figure', 'loaded-scripts'];
const all = readdirSync('scripts/bench')
  .flatMap((file) => /(.+)\.ts$/.exec(file)?.[1] ?? [])
  .filter((name) => !SHARED.includes(name));

const wanted = process.argv.slice(2);
const unknown = wanted.filter((name) => !all.includes(name));
if (unknown.length > 0)
  fail([new StepFailed(`No benchmark is called ${unknown.join(', ')}. There are:\n  ${all.join(', ')}`)]);

await prepareSystem()
  .then(buildIfChanged)
  .catch((error) => fail([error]));

let allMet = true;
for (const name of wanted.length > 0 ? wanted : all) {
  console.log(`\n${name}`);
  if (!(await measureAndShow(`scripts/bench/${name}.ts`))) allMet = false;
}
process.exit(allMet ? 0 : 1);
