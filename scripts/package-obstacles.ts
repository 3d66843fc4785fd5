// The checks that block making an installer for a program that can't work, or that trusts the wrong host.
import { existsSync } from 'node:fs';
import { defaultSettings, type Settings } from '../bridge/settings.ts';
import { CAPTURE_PROGRAM } from '../web/main/audio-capture/capture-program.ts';

/** The installer takes it from the packages, and would leave out a missing one without a word. */
const CAPTURE = `node_modules/${CAPTURE_PROGRAM}`;
export const LIBRARY = 'ppsdk/bin/pp_sdk_x64.dll';

/** With the stand-in's values, users who ask for help would reach a stranger. */
const CONTACTS: (keyof Settings)[] = ['SUPPORT_QQ', 'OPERATOR_CONTACT_EMAIL', 'CUSTOMER_SERVICE_USER_ID'];

/** Whether the address is that of the stand-in service, which a configured installation doesn't have. */
export const isStandIn = (address: string): boolean => address.startsWith(defaultSettings.SERVICE_BASE_URL);

const stillStandIn = (name: string) => `${name} is still the stand-in's: set it in .env.`;

function addressObstacle(name: keyof Settings, address: string): string | undefined {
  // Only optional settings can be empty: `readSettings` fills the others.
  if (!name.endsWith('_URL') || address === '') return undefined;
  if (isStandIn(address)) return stillStandIn(name);
  const isHttps = URL.canParse(address) && new URL(address).protocol === 'https:';
  return isHttps ? undefined : `${name} is no https address: ${address}`;
}

const X64 = 0x8664;
const IS_LIBRARY = 0x2000;

/** Checks the Portable Executable headers: the installer would take any file of that name. */
function isWindowsLibrary(file: Buffer): boolean {
  if (file.length < 64 || file.toString('latin1', 0, 2) !== 'MZ') return false;
  const header = file.subarray(file.readUInt32LE(60));
  if (header.length < 24 || header.toString('latin1', 0, 4) !== 'PE\0\0') return false;
  return header.readUInt16LE(4) === X64 && (header.readUInt16LE(22) & IS_LIBRARY) !== 0;
}

/** Returns one sentence for each problem. */
export function packageObstacles(settings: Settings, library: Buffer | undefined, exists = existsSync): string[] {
  const names = Object.keys(settings) as (keyof Settings)[];
  const obstacles = names.flatMap((name) => addressObstacle(name, settings[name]) ?? []);
  obstacles.push(...CONTACTS.filter((name) => settings[name] === defaultSettings[name]).map(stillStandIn));
  if (!library) obstacles.push(`${LIBRARY} is missing.`);
  else if (!isWindowsLibrary(library)) obstacles.push(`${LIBRARY} is no library for 64-bit Windows.`);
  if (!exists(CAPTURE)) obstacles.push(`${CAPTURE} is missing: run npm ci.`);
  return obstacles;
}
