// Reports the track that the system media controls show as playing. Windows only.
import { runTool } from '../system/run-tool.ts';
import { answerRequests } from './worker.ts';

const CONTROLS = 'Windows.Media.Control.GlobalSystemMediaTransportControlsSession';
/**
 * Builds a PowerShell type literal that also loads the WinRT type; 'Manager' gives the class whose
 * name ends in SessionManager.
 */
const type = (name: string) => `[${CONTROLS}${name}, Windows.Media.Control, ContentType = WindowsRuntime]`;
/**
 * The parts are joined with semicolons into a single command, so each array element must be a
 * complete statement; longer ones are glued together with +. The output encoding is set first, so
 * that titles in any script arrive intact. With 'Stop', an error ends the script instead of
 * letting it run on with missing values.
 */
const SCRIPT = [
  '[Console]::OutputEncoding = [System.Text.Encoding]::UTF8',
  "$ErrorActionPreference = 'Stop'",
  'Add-Type -AssemblyName System.Runtime.WindowsRuntime',
  // WinRT operations can only be awaited as tasks; find the matching AsTask overload by its parameter type.
  '$asTask = @([System.WindowsRuntimeSystemExtensions].GetMethods() | Where-Object {' +
    " $_.Name -eq 'AsTask' -and $_.GetParameters().Count -eq 1" +
    " -and $_.GetParameters()[0].ParameterType.Name -eq 'IAsyncOperation`1' })[0]",
  'function Await($operation, $result) {' +
    ' $task = $asTask.MakeGenericMethod($result).Invoke($null, @($operation));' +
    " if (-not $task.Wait(3000)) { throw 'The media controls do not answer' }; $task.Result }",
  `$manager = ${type('Manager')}`,
  '$sessions = (Await ($manager::RequestAsync()) $manager).GetSessions()',
  "$playing = $sessions | Where-Object { $_.GetPlaybackInfo().PlaybackStatus -eq 'Playing' } | Select-Object -First 1",
  `if ($playing) { $media = Await ($playing.TryGetMediaPropertiesAsync()) (${type('MediaProperties')});` +
    ' ConvertTo-Json -Compress @{ title = [string]$media.Title; artist = [string]$media.Artist } }',
].join('; ');

answerRequests(async () => {
  if (process.platform !== 'win32') return undefined;
  const said = await runTool('powershell.exe', ['-NoProfile', '-NonInteractive', '-Command', SCRIPT], 4500);
  // The script prints nothing when no session is playing; the empty object then has no title, and
  // the answer is undefined, as for a track without a title.
  const media = JSON.parse(said.trim() || '{}');
  return media.title ? media : undefined;
});
