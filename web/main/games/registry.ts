import { readFile, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { shell } from '../shell.ts';

/** The text values of one registry key, by name. */
export type RegistryRecord = Map<string, string>;

/** The key itself first, then all its subkeys; empty if it can't be read. */
export async function exportUninstallTree(key: string): Promise<RegistryRecord[]> {
  const file = join(tmpdir(), `zovo_reg_${Date.now()}_${Math.random().toString(36).slice(2)}.reg`);
  try {
    await shell.runTool('reg', ['export', key, file, '/y'], 15_000);
    return parseRegFile(new TextDecoder('utf-16le').decode(await readFile(file)));
  } catch {
    return [];
  } finally {
    await rm(file, { force: true }).catch(() => {});
  }
}

function parseRegFile(text: string): RegistryRecord[] {
  const records: RegistryRecord[] = [];
  for (const line of text.split('\n').map((raw) => raw.trim())) {
    if (line.startsWith('[')) records.push(new Map());
    const [, name, value] = /^"([^"]*)"="(.*)"$/.exec(line) ?? [];
    if (name !== undefined && value !== undefined) records.at(-1)?.set(name, value.replace(/\\(["\\])/g, '$1'));
  }
  return records;
}
