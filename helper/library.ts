import { dirname, join } from 'node:path';
import { app } from 'electron';
import koffi from 'koffi';
import { developmentLibrary } from './platform.ts';

/** Receives each message of the library: its type and a JSON text. */
export type Report = (type: number, text: string) => void;
/** Opaque; made by the library. */
export type Handle = bigint;

/** The exports of the vendor library. */
export interface Library {
  /** null when the library can't be initialised. */
  init(): Handle | null;
  setUser(handle: Handle, json: string): void;
  getNode(handle: Handle, json: string): void;
  start(handle: Handle, json: string): void;
  stop(handle: Handle): void;
}

const getDllPath = () =>
  developmentLibrary ??
  join(app.isPackaged ? process.resourcesPath : app.getAppPath(), 'ppsdk', 'bin', 'pp_sdk_x64.dll');

/**
 * The callback stays registered for the life of the process: the library may still report from its own threads after
 * it has been stopped, and a call into a released callback would end the process.
 */
export function loadLibrary(report: Report): Library | undefined {
  try {
    const path = getDllPath();
    if (process.platform === 'win32') {
      // Sets the search path for the DLLs that the library depends on.
      koffi.load('kernel32.dll').func('__stdcall', 'SetDllDirectoryW', 'int', ['str16'])(dirname(path));
    }
    const callback = koffi.pointer(koffi.proto('void', ['int', 'str']));
    const library = koffi.load(path);
    const init = library.func('pp_init', 'void *', [callback]);
    const setUser = library.func('pp_set_user', 'void', ['void *', 'str']);
    const getNode = library.func('pp_get_node', 'void', ['void *', 'str']);
    const start = library.func('pp_start', 'void', ['void *', 'str']);
    const stop = library.func('pp_stop', 'void', ['void *']);
    const registered = koffi.register(report, callback);
    return { init: () => init(registered), setUser, getNode, start, stop };
  } catch (error) {
    console.error('加载 pp_sdk_x64.dll 失败:', error);
    return undefined;
  }
}
