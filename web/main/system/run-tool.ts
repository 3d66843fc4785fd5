import { type ExecFileException, execFile } from 'node:child_process';
import { promisify } from 'node:util';

/**
 * Runs one of the system's own tools, without a window, and gives what it printed. Rejects with the tool's own words
 * when it fails, and when it is still running after `limit` milliseconds.
 */
export async function runTool(tool: string, args: string[], limit: number): Promise<string> {
  try {
    const { stdout } = await promisify(execFile)(tool, args, { windowsHide: true, timeout: limit, encoding: 'utf8' });
    return stdout;
  } catch (error) {
    const { stderr, code, signal } = error as ExecFileException;
    throw new Error(`${tool}: ${stderr?.trim() || code || signal}`);
  }
}
