import { spawn } from 'node:child_process';
import { existsSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { app } from 'electron';
import { isWindows, resolveHelperLogDirectory } from '../../../helper/platform.ts';
import { isNonce, isPipeName, isPositive } from '../../../helper/protocol.ts';
import type { HelperLaunchOptions } from './open-helper-connection.ts';

/** The arguments are passed through the environment, so that they can't inject script. */
const HELPER_LAUNCH_SCRIPT = [
  '[Console]::OutputEncoding = [System.Text.Encoding]::UTF8',
  "$ErrorActionPreference = 'Stop'",
  '$list = ConvertFrom-Json $env:ZOVO_HELPER_ARGS_JSON',
  `$quoted = $list | ForEach-Object { '"' + $_.Replace('"', '\\"') + '"' }`,
  'Start-Process -FilePath $env:ZOVO_HELPER_EXE -ArgumentList $quoted -Verb RunAs -WindowStyle Hidden',
].join('; ');

function resolveHelperExecutable({ pipeName, nonce, parentPid }: HelperLaunchOptions) {
  const args = [
    '--acc-helper',
    `--acc-helper-pipe=${pipeName}`,
    `--acc-helper-nonce=${nonce}`,
    `--acc-helper-parent=${parentPid}`,
  ];
  if (!app.isPackaged) return { executable: process.execPath, args: [app.getAppPath(), ...args] };
  const executable = join(dirname(process.execPath), 'ZovoAccelerationHelper.exe');
  if (!existsSync(executable)) throw new Error(`未找到加速器 Helper: ${executable}`);
  return { executable, args };
}

/** Prompts for administrator rights; resolves when Windows has accepted the launch, before the process is ready. */
export async function launchElevatedHelper(options: HelperLaunchOptions): Promise<void> {
  if (!isWindows) throw new Error('加速器 Helper 仅支持 Windows');
  if (!isPipeName(options.pipeName)) throw new Error('无效的 Helper 命名管道');
  if (!isNonce(options.nonce) || !isPositive(options.parentPid)) throw new Error('无效的 Helper 启动参数');
  const { executable, args } = resolveHelperExecutable(options);
  const env = {
    ...process.env,
    ZOVO_HELPER_EXE: executable,
    ZOVO_HELPER_ARGS_JSON: JSON.stringify(args),
    ZOVO_HELPER_LOG_DIR: resolveHelperLogDirectory(process.env.LOCALAPPDATA),
  };
  const tool = ['-NoProfile', '-NonInteractive', '-ExecutionPolicy', 'Bypass', '-Command', HELPER_LAUNCH_SCRIPT];
  await new Promise<void>((resolve, reject) => {
    const child = spawn('powershell.exe', tool, { env, windowsHide: true, stdio: ['ignore', 'ignore', 'pipe'] });
    let said = '';
    child.stderr.setEncoding('utf8').on('data', (chunk: string) => {
      if (said.length < 4096) said += chunk;
    });
    child.on('error', reject);
    child.on('close', (status) => {
      const reason = said.trim();
      if (status === 0) resolve();
      else reject(new Error(reason ? `Helper 提权启动失败: ${reason}` : 'Helper 提权启动已取消或失败'));
    });
  });
  console.log('[AccHelper] 已提交提权启动请求');
}
