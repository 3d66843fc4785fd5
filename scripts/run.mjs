// Installs what is missing, then runs a script of this folder by its name, or any other by its path:
// node scripts/run.mjs test
import { spawnSync } from 'node:child_process';
import { readFileSync } from 'node:fs';
import { dirname, extname, resolve } from 'node:path';
import { fileURLToPath, pathToFileURL } from 'node:url';

const [major = 0, minor = 0] = process.versions.node.split('.').map(Number);
if (major < 20 || major === 21 || (major === 20 && minor < 19) || (major === 22 && minor < 12)) {
  console.error(`Zovo needs Node.js 20.19, 22.12 or later, and this is ${process.version}.`);
  process.exit(1);
}

const root = dirname(dirname(fileURLToPath(import.meta.url)));
const asked = process.cwd();
process.chdir(root);

/** Whether every package of the lock file is installed in its version, ignoring those for other platforms. */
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
  console.log('· Installing packages (npm ci)');
  const { status } = spawnSync('npm', ['ci', '--no-fund', '--no-audit', '--loglevel=error'], {
    stdio: 'inherit',
    shell: process.platform === 'win32',
  });
  if (status !== 0) {
    console.error('The packages could not be installed. Check the network, then run: npm ci');
    process.exit(1);
  }
}

const [name = 'start', ...rest] = process.argv.slice(2);
process.argv.splice(2, process.argv.length, ...rest);
const { bundleScript } = await import('./bundle-script.mjs');
const input = extname(name) ? resolve(process.env.INIT_CWD ?? asked, name) : `scripts/${name}.ts`;
await import(pathToFileURL(await bundleScript(input)).href);
