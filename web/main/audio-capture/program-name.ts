import { win32 } from 'node:path';
import koffi from 'koffi';

const kernel32 = koffi.load('kernel32.dll');
const openProcess = kernel32.func('void *__stdcall OpenProcess(uint32 access, int inherit, uint32 pid)');
const queryImageName = kernel32.func(
  'int __stdcall QueryFullProcessImageNameW(void *process, uint32 flags, void *path, void *length)',
);
const version = koffi.load('version.dll');
const infoSize = version.func('uint32 __stdcall GetFileVersionInfoSizeW(str16 file, void *unused)');
const getInfo = version.func('int __stdcall GetFileVersionInfoW(str16 file, uint32 unused, uint32 size, void *info)');
const QUERY_LIMITED_INFORMATION = 0x1000;
const LONGEST_PATH = 0x8000;

/** A program's name as Windows shows it: the description in its file, else the name of the file. */
export function programName(pid: number): string {
  const file = fileOf(pid);
  return file ? descriptionOf(file) || win32.parse(file).name : `进程 ${pid}`;
}

/** Undefined for a process that refuses to be opened, as some protected games do. */
function fileOf(pid: number): string | undefined {
  const process = openProcess(QUERY_LIMITED_INFORMATION, 0, pid);
  const path = Buffer.alloc(2 * LONGEST_PATH);
  const length = Buffer.alloc(4);
  length.writeUInt32LE(LONGEST_PATH);
  if (!process || !queryImageName(process, 0, path, length)) return undefined;
  return path.toString('utf16le', 0, 2 * length.readUInt32LE());
}

function descriptionOf(file: string): string | undefined {
  const info = Buffer.alloc(infoSize(file, null));
  getInfo(file, 0, info.length, info);
  const key = Buffer.from('FileDescription\0', 'utf16le');
  const found = info.indexOf(key);
  if (found < 0) return undefined;
  // The value starts at the next multiple of four bytes, and ends with a zero.
  const [value] = info.toString('utf16le', found + key.length + 2).split('\0', 1);
  return value?.trim();
}
