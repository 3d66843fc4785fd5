// Everything that has to hold before a change lands: format, lint, types, build and all tests.
// npm test -- PATH... [OPTION]... runs only the test files with that in their path, and no checks.
import { existsSync, readdirSync, readFileSync } from 'node:fs';
import { dirname, join, normalize } from 'node:path';
import { buildIfChanged, buildProductionIfChanged } from './builds.ts';
import { sealedNetwork } from './sealed-network.ts';
import { fail, runPackage, step } from './steps.ts';
import { prepareSystem } from './system.ts';

const ENVIRONMENTS = ['.', 'bridge', 'web/main', 'helper', 'ui'];
/** A test needs the build if it imports one of these files. */
const READERS_OF_THE_BUILD = ['tests/helpers/zovo.ts', 'tests/helpers/built-page.ts', 'scripts/acceleration.ts'].map(
  normalize,
);

/**
 * Follows relative imports through `tests` until one reaches a reader of the build or a source
 * mentions `dist/` or `dist-`. The whole walk shares `seen`, so files that import each other can't
 * loop; a file met again yields false, because its first visit gives the answer.
 */
function needsBuild(file: string, seen = new Set<string>()): boolean {
  if (READERS_OF_THE_BUILD.includes(file)) return true;
  if (seen.has(file) || dirname(file).split(/[\\/]/)[0] !== 'tests' || !existsSync(file)) return false;
  seen.add(file);
  const source = readFileSync(file, 'utf8');
  // In a test directly under `tests`, './helpers/zovo.ts' becomes tests/helpers/zovo.ts, the form
  // that READERS_OF_THE_BUILD holds.
  const imports = [...source.matchAll(/from '(\.[^']+)'/g)].map(([, path = '']) => join(dirname(file), path));
  return /\bdist[/-]/.test(source) || imports.some((imported) => needsBuild(imported, seen));
}

async function checkEverything(): Promise<void> {
  // With allSettled the other checks finish when one fails, so a single run reports all failures.
  // The production build waits for the ordinary one to succeed.
  const checks = await Promise.allSettled([
    step('Format and lint', () => runPackage('node_modules/@biomejs/biome', ['ci', '--max-diagnostics=60'])),
    ...ENVIRONMENTS.map((place) =>
      step(`Types of ${place}`, () => runPackage('node_modules/typescript', ['-p', place])),
    ),
    buildIfChanged().then(buildProductionIfChanged),
  ]);
  const failures = checks.flatMap((check) => (check.status === 'rejected' ? [check.reason] : []));
  if (failures.length > 0) fail(failures);
}

async function prepareFor(paths: string[]): Promise<void> {
  const files = readdirSync('tests', { recursive: true, encoding: 'utf8' })
    .map((name) => join('tests', name))
    .filter((file) => file.endsWith('.test.ts') && paths.some((path) => file.includes(normalize(path))));
  if (files.length > 0) await prepareSystem(); // unit tests need nothing of it
  if (files.some((file) => needsBuild(file))) await buildIfChanged();
  if (files.some((file) => readFileSync(file, 'utf8').includes('/real-sdks.ts'))) await buildProductionIfChanged();
}

/**
 * For `tests/tour -t menu`, firstOption is 1 and paths is ['tests/tour'], while Vitest still gets
 * all three arguments. If an option comes first, paths is empty and everything is checked.
 */
const args = process.argv.slice(2);
const firstOption = args.findIndex((arg) => arg.startsWith('-'));
const paths = firstOption < 0 ? args : args.slice(0, firstOption);

await (paths.length > 0 ? prepareFor(paths) : prepareSystem().then(checkEverything)).catch((error) => fail([error]));
const within = await sealedNetwork();
if (!within) console.log('· The system allows no network namespace: skipping the tests in which WebRTC uses UDP');
const options = { live: true, within, env: { ZOVO_SEALED: within && '1' } };
// Failed tests become exit status 1, which is what npm and scripts see.
await step('Tests', () => runPackage('node_modules/vitest', ['run', ...args], options)).catch(() => process.exit(1));
