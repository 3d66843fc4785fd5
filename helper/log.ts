// The elevated process has no window or console, so its output goes to a daily log file with secrets redacted.
import { appendFileSync, mkdirSync, readdirSync, statSync, unlinkSync } from 'node:fs';
import { basename, dirname, join } from 'node:path';
import { inspect } from 'node:util';
import { absoluteFolder, resolveHelperLogDirectory } from './platform.ts';

const KEPT_MS = 14 * 24 * 60 * 60 * 1000;
const MAX_TEXT = 32768;
const FILE_NAME = /^acceleration-helper-\d{4}-\d{2}-\d{2}\.log$/;

const levels = { log: 'INFO', warn: 'WARN', error: 'ERROR' } as const;
type Output = keyof typeof levels;

interface HelperLogOptions {
  consoleTarget?: Pick<Console, Output>;
  now?: () => Date;
  logDirectory?: string;
}
interface HelperLog {
  logFilePath: string;
  restore(): void;
}

function logDirectoryFromEnvironment(): string {
  const given = process.env.ZOVO_HELPER_LOG_DIR;
  // Windows may start an elevated process with a fresh environment; the folder is the same for the same user.
  if (given === undefined && process.env.LOCALAPPDATA) return resolveHelperLogDirectory(process.env.LOCALAPPDATA);
  const folder = absoluteFolder(given);
  if (!folder) throw new Error('Helper 日志目录参数无效');
  const inside = [basename(dirname(folder)), basename(folder)].join('/').toLowerCase();
  if (inside !== 'zovo/logs') throw new Error('Helper 日志目录必须位于 Zovo\\logs');
  return folder;
}

function removeOldLogs(directory: string, now: Date): void {
  for (const entry of readdirSync(directory, { withFileTypes: true })) {
    if (!entry.isFile() || !FILE_NAME.test(entry.name)) continue;
    const file = join(directory, entry.name);
    try {
      if (now.getTime() - statSync(file).mtimeMs > KEPT_MS) unlinkSync(file);
    } catch {
      // Skip a file that is in use or can't be deleted.
    }
  }
}

function render(value: unknown): string {
  if (typeof value === 'string') return value;
  if (value instanceof Error) return value.stack || `${value.name}: ${value.message}`;
  return inspect(value, { depth: 5, maxArrayLength: 100, maxStringLength: 8192, breakLength: Infinity, compact: true });
}

function textOf(values: unknown[]): string {
  const text = values
    .map(render)
    .join(' ')
    .replace(/\bBearer\s+[^\s,;]+/gi, 'Bearer [REDACTED]')
    .replace(/((?:token|nonce|authorization|password)["']?\s*[:=]\s*)(?:["'][^"']*["']|[^\s,;}]+)/gi, '$1[REDACTED]')
    .replace(/\beyJ[\w-]{10,}(?:\.[\w-]+){1,2}\b/g, '[REDACTED_JWT]')
    .replace(/\r?\n/g, '\n    ');
  return text.length > MAX_TEXT ? `${text.slice(0, MAX_TEXT)}…[TRUNCATED]` : text;
}

/** Copies console output to the daily log file; without a usable folder the console is left unchanged. */
export function installHelperFileLog(options: HelperLogOptions = {}): HelperLog | undefined {
  const { consoleTarget = console, now = () => new Date(), logDirectory } = options;
  const { log, warn, error } = consoleTarget;
  const previous = { log, warn, error };
  let logFilePath: string;
  try {
    const directory = logDirectory ?? logDirectoryFromEnvironment();
    const start = now();
    mkdirSync(directory, { recursive: true });
    removeOldLogs(directory, start);
    const day = [start.getFullYear(), start.getMonth() + 1, start.getDate()].map((n) => String(n).padStart(2, '0'));
    logFilePath = join(directory, `acceleration-helper-${day.join('-')}.log`);
  } catch (failure) {
    previous.error('[AccHelper] 文件日志初始化失败，回退到 console:', failure);
    return undefined;
  }

  let writable = true;
  const append = (output: Output, values: unknown[]) => {
    if (!writable) return;
    try {
      const line = `${now().toISOString()} [${levels[output]}] [pid:${process.pid}] ${textOf(values)}\n`;
      appendFileSync(logFilePath, line);
    } catch (failure) {
      writable = false;
      previous.error('[AccHelper] 文件日志写入失败，后续仅输出 console:', failure);
    }
  };
  for (const output of Object.keys(levels) as Output[]) {
    consoleTarget[output] = (...values: unknown[]) => {
      previous[output](...values);
      append(output, values);
    };
  }
  append('log', ['[AccHelper] 文件日志已启用:', logFilePath]);
  return { logFilePath, restore: () => void Object.assign(consoleTarget, previous) };
}
