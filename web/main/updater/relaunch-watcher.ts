// Starts a downloaded installer with administrator rights, through a watcher script that relaunches the new version
// after the application has exited.
import { spawn } from 'node:child_process';
import { appendUpdaterLog, updaterLogPath } from './updater-log.ts';

const STARTED = 'ZOVO_INSTALLER_STARTED';
const KEPT_OUTPUT = 4096;

/** Paths and arguments are passed through the environment, so that they can't inject script. */
const RELAUNCH_WATCHER_SCRIPT = [
  "$ErrorActionPreference = 'Stop'",
  'try { [Console]::OutputEncoding = [System.Text.Encoding]::UTF8 } catch {}',
  "function Log($text) { try { [System.IO.File]::AppendAllText($env:ZOVO_UPDATER_LOG, [DateTime]::UtcNow.ToString('o') + ' relaunch watcher: ' + $text + [Environment]::NewLine) } catch {} }",
  "function ZovoProcesses { Get-Process -Name 'Zovo' -ErrorAction SilentlyContinue }",
  '$before = @(ZovoProcesses | ForEach-Object { $_.Id })',
  // In two steps: piped directly, the array from ConvertFrom-Json counts as a single item.
  '$list = ConvertFrom-Json $env:ZOVO_INSTALLER_ARGS_JSON',
  "$arguments = @($list | ForEach-Object { [string]$_ }) -join ' '",
  '$installer = Start-Process -FilePath $env:ZOVO_INSTALLER_EXE -ArgumentList $arguments -Verb RunAs -WindowStyle Hidden -PassThru',
  // Reading the handle keeps the exit code available.
  '$null = $installer.Handle',
  `[Console]::Out.WriteLine('${STARTED}')`,
  '[Console]::Out.Flush()',
  '$installer.WaitForExit()',
  "if ($installer.ExitCode -ne 0) { Log ('安装器异常退出 code=' + $installer.ExitCode); exit 1 }",
  "Log '安装器已结束，等待新版启动'",
  `for ($attempt = 1; $attempt -le 4; $attempt++) { ${[
    'Start-Sleep -Milliseconds 2000',
    '$new = @(ZovoProcesses | Where-Object { $before -notcontains $_.Id -and $_.Path -eq $env:ZOVO_APP_EXE })',
    "if ($new.Count -gt 0) { Log '已确认新版进程启动'; exit 0 }",
    'if ($attempt -eq 4) { break }',
    `try { ${[
      "if (-not (Test-Path -LiteralPath $env:ZOVO_APP_EXE)) { throw '安装完成但找不到主程序' }",
      'Start-Process -FilePath $env:ZOVO_APP_EXE -WorkingDirectory ([System.IO.Path]::GetDirectoryName($env:ZOVO_APP_EXE))',
      "Log ('已执行兜底启动 attempt=' + $attempt)",
    ].join('; ')} } catch { Log ('启动失败 ' + $_.Exception.Message) }`,
  ].join('; ')} }`,
  "Log '多次启动后仍未检测到新版进程'",
  'exit 1',
].join('; ');

/** True once the installer runs; false when the user refused, or nothing could be started. */
export function startInstallerElevated(installer: string): Promise<boolean> {
  // Detached, PowerShell has no console and exits before its first line; as our child it would exit with us. So it runs
  // under cmd.exe, and only that exits with us. No argument contains characters that cmd.exe interprets.
  const options = ['-NoProfile', '-NonInteractive', '-ExecutionPolicy', 'Bypass'];
  const command = ['powershell.exe', ...options, '-Command', 'Invoke-Expression', '$env:ZOVO_WATCHER_SCRIPT'];
  const watcher = spawn('cmd.exe', ['/d', '/c', ...command], {
    // Not our own folder, which the installer replaces.
    cwd: process.env.SystemRoot,
    windowsHide: true,
    stdio: ['ignore', 'pipe', 'pipe'],
    env: {
      ...process.env,
      ZOVO_WATCHER_SCRIPT: RELAUNCH_WATCHER_SCRIPT,
      ZOVO_INSTALLER_EXE: installer,
      ZOVO_INSTALLER_ARGS_JSON: JSON.stringify(['/S', '--force-run']),
      ZOVO_APP_EXE: process.execPath,
      ZOVO_UPDATER_LOG: updaterLogPath(),
    },
  });
  return new Promise((resolve) => {
    let settled = false;
    const settle = (started: boolean, line: string) => {
      if (settled) return;
      settled = true;
      appendUpdaterLog(line);
      resolve(started);
    };
    const said = { stdout: '', stderr: '' };
    for (const stream of ['stdout', 'stderr'] as const) {
      watcher[stream].setEncoding('utf8').on('data', (chunk: string) => {
        if (said[stream].length < KEPT_OUTPUT) said[stream] += chunk;
        if (!said.stdout.includes(STARTED)) return;
        // Detach from the watcher, so that the application can exit without it.
        watcher.stdout.destroy();
        watcher.stderr.destroy();
        watcher.unref();
        settle(true, 'elevatedInstall: 用户已同意 UAC，安装器已启动并注册重启兜底');
      });
    }
    watcher.on('error', (error) => settle(false, `elevatedInstall spawn error: ${error.message}`));
    watcher.on('close', (code) =>
      settle(false, `elevatedInstall: 用户拒绝 UAC 或启动失败 code=${code} stderr=${said.stderr.trim()}`),
    );
  });
}
