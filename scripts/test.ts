// Everything that has to hold before a change lands: format, lint, types, build and all tests.
import { build } from './builds.ts';
import { fail, run, step } from './steps.ts';
import { prepareSystem } from './system.ts';

const environments = ['.', 'bridge', 'web/main', 'helper', 'ui'];

await prepareSystem().catch((error) => fail([error]));
const checks = await Promise.allSettled([
  step('格式与规则', () => run('npx', ['biome', 'ci', '--max-diagnostics=60'])),
  ...environments.map((place) => step(`类型 ${place}`, () => run('npx', ['tsc', '-p', place]))),
  build({ standins: true }),
]);
const failures = checks.flatMap((check) => (check.status === 'rejected' ? [check.reason] : []));
if (failures.length > 0) fail(failures);
await step('测试', () => run('npx', ['vitest', 'run', ...process.argv.slice(2)], { live: true })).catch(() =>
  process.exit(1),
);
