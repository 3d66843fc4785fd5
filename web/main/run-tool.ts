import { execFile } from 'node:child_process';
import { promisify } from 'node:util';

/**
 * Runs one of the system's own tools, without a window, and gives what it printed. Rejects when it fails or is still
 * running after `limit` milliseconds.
 */
export async function runTool(tool: string, args: string[], limit: number): Promise<string> {
  const { stdout } = await promisify(execFile)(tool, args, { windowsHide: true, timeout: limit, encoding: 'utf8' });
  return stdout;
}
