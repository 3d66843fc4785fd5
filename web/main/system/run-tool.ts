import { type ExecFileException, execFile } from 'node:child_process';
import { promisify } from 'node:util';

/**
 * Runs a system tool without a window and returns its output. Rejects with the tool's error text if it fails, and after
 * `limit` milliseconds.
 */
export async function runTool(tool: string, args: string[], limit: number, env = process.env): Promise<string> {
  try {
    const options = { windowsHide: true, timeout: limit, encoding: 'utf8', env } as const;
    const { stdout } = await promisify(execFile)(tool, args, options);
    return stdout;
  } catch (error) {
    const { stderr, code, signal } = error as ExecFileException;
    throw new Error(`${tool}: ${stderr?.trim() || code || signal}`);
  }
}
