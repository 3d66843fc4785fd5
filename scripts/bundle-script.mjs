import { rmSync } from 'node:fs';
import { isAbsolute, parse, resolve } from 'node:path';
import { build } from 'rolldown';

/** The bundler's own helpers are no packages. */
const isPackage = (id) => !isAbsolute(id) && !/^(\.|\0|@oxc-project)/.test(id);

/** Makes a TypeScript file into one that Node runs, where it finds the project's packages. It lasts as this process does. */
export async function bundleScript(input, footer) {
  const file = resolve('node_modules/.cache/scripts', `${parse(input).name}-${process.pid}.mjs`);
  await build({
    input: resolve(input),
    platform: 'node',
    external: isPackage,
    output: { file, format: 'esm', sourcemap: 'inline', codeSplitting: false, footer },
    logLevel: 'warn',
  });
  made.add(file);
  return file;
}

const made = new Set();
process.on('exit', () => {
  for (const file of made) rmSync(file, { force: true });
});
