import { rmSync } from 'node:fs';
import { isAbsolute, parse, resolve } from 'node:path';
import { build } from 'rolldown';

/** The bundler's own helpers aren't packages. */
const isPackage = (id) => !isAbsolute(id) && !/^(\.|\0|@oxc-project)/.test(id);

/**
 * Bundles a TypeScript file for Node, in a place from which the project's packages resolve. The file is deleted when
 * this process exits.
 */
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
