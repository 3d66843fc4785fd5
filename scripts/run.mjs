// Installs what is missing, then runs a script of this folder: node scripts/run.mjs test
import { spawnSync } from 'node:child_process';
import { readFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { fileURLToPath, pathToFileURL } from 'node:url';

const root = dirname(dirname(fileURLToPath(import.meta.url)));
process.chdir(root);

/** Whether every package of the lock file stands in node_modules in its version; those for other systems don't count. */
function installed() {
  try {
    const read = (file) => JSON.parse(readFileSync(file, 'utf8')).packages;
    const [wanted, present] = [read('package-lock.json'), read('node_modules/.package-lock.json')];
    return Object.entries(wanted).every(([path, { version, optional }]) => {
      return path === '' || optional || present[path]?.version === version;
    });
  } catch {
    return false;
  }
}

if (!installed()) {
  console.log('· 安装依赖 (npm ci)');
  const { status } = spawnSync('npm', ['ci', '--no-fund', '--no-audit', '--loglevel=error'], {
    stdio: 'inherit',
    shell: process.platform === 'win32',
  });
  if (status !== 0) {
    console.error('依赖没有装好。请检查网络后运行: npm ci');
    process.exit(1);
  }
}

const [name = 'start', ...rest] = process.argv.slice(2);
process.argv.splice(2, process.argv.length, ...rest);
const { build } = await import('rolldown');
const file = join(root, 'node_modules/.cache/scripts', `${name}-${process.pid}.mjs`);
await build({
  input: `scripts/${name}.ts`,
  platform: 'node',
  external: (id) => !id.startsWith('.') && !id.startsWith('/'),
  output: { file, format: 'esm', sourcemap: 'inline', codeSplitting: false },
  logLevel: 'warn',
});
await import(pathToFileURL(file).href);
