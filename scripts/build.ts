import { build } from './builds.ts';
import { fail } from './steps.ts';

await build({ standins: process.argv.includes('--standins') }).catch((error) => fail([error]));
