// The app:// scheme, which serves the packaged pages.
import { existsSync, readFileSync } from 'node:fs';
import { readFile } from 'node:fs/promises';
import { extname, join, sep } from 'node:path';
import { pathToFileURL } from 'node:url';
import { app, net, protocol } from 'electron';
import { readSettings, type Settings, settingsScript } from '../../../bridge/settings.ts';
import { builtFile, shell } from '../shell.ts';
import { contentPolicy } from './content-policy.ts';

/** Must run before Electron is ready. */
export function registerPageScheme(): void {
  const privileges = { standard: true, secure: true, supportFetchAPI: true, stream: true, codeCache: true };
  protocol.registerSchemesAsPrivileged([{ scheme: 'app', privileges }]);
}

/** The settings written by the build; in development the environment may override them. */
export function readInstalledSettings(): Settings {
  const file = builtFile('settings.json');
  const built = existsSync(file) ? readSettings(JSON.parse(readFileSync(file, 'utf8'))) : readSettings({});
  return app.isPackaged ? built : readSettings(process.env, built);
}

/**
 * The file that serves a path, or undefined for one outside the folder. Every route is served by the same HTML page.
 */
export function pageFile(folder: string, pathname: string): string | undefined {
  let path: string;
  try {
    path = decodeURIComponent(pathname);
  } catch {
    return undefined;
  }
  if (path.includes('\\') || path.includes('\0')) return undefined;
  const file = join(folder, extname(path) ? path : 'index.html');
  return file.startsWith(folder + sep) ? file : undefined;
}

export function servePages(): void {
  protocol.handle('app', async (request) => {
    const { pathname } = new URL(request.url);
    if (pathname === '/settings.js') {
      return new Response(settingsScript(shell.settings), { headers: { 'content-type': 'text/javascript' } });
    }
    const file = pageFile(builtFile('pages'), pathname);
    if (!file || !existsSync(file)) return new Response(null, { status: 404 });
    if (/\.html$/i.test(file)) {
      const html = await readFile(file, 'utf8');
      // A request doesn't name its window. Without a login window, "/login" is a main window that was reloaded there.
      const forLoginWindow = pathname === '/login' && shell.windows.LoginWindow !== undefined;
      const policy = contentPolicy(html, shell.settings, { forLoginWindow });
      return new Response(html, { headers: { 'content-type': 'text/html', 'content-security-policy': policy } });
    }
    return net.fetch(pathToFileURL(file).href);
  });
}
