// The current user's Run entries, read and written as Electron does on Windows.

const OWN_NAME = 'electron.app.Zovo';

const unquoted = (path: string) => path.replace(/^"(.*)"$/, '$1');
/** Electron parses the queried path as a command line: without quotes it ends at the first space. */
const programOf = (path: string) => (path.startsWith('"') ? unquoted(path) : (path.split(' ')[0] as string));

/** The entries by name; tests add older ones here. */
export const loginItems = new Map<string, Electron.LaunchItems>();

export function readLoginItems({
  path = process.execPath,
  args = [],
}: Electron.LoginItemSettingsOptions = {}): Electron.LoginItemSettings {
  const own = loginItems.get(OWN_NAME);
  const program = programOf(path).toLowerCase();
  const launchItems = [...loginItems.values()].filter((item) => item.path.toLowerCase() === program);
  return {
    openAtLogin: own?.path === unquoted(path) && own.args.join(' ') === args.join(' '),
    executableWillLaunchAtLogin: launchItems.some(({ enabled }) => enabled),
    launchItems,
    wasOpenedAtLogin: false,
    status: 'not-registered',
  };
}

export function writeLoginItem(settings: Electron.Settings): void {
  const { openAtLogin, name = OWN_NAME, path = process.execPath, args = [], enabled = true } = settings;
  if (openAtLogin) loginItems.set(name, { name, path: unquoted(path), args, scope: 'user', enabled });
  else loginItems.delete(name);
}
