// Lists the programs that are playing sound, from the audio sessions of Windows. Only load this module in a process of
// its own: a mistake in a call of a COM object ends the process.
import koffi from 'koffi';
import type { SoundingProcess } from '../../../bridge/payloads.ts';
import { programName } from './program-name.ts';

const ole32 = koffi.load('ole32.dll');
const initializeCom = ole32.func('int32 __stdcall CoInitializeEx(void *reserved, uint32 model)');
const createInstance = ole32.func(
  'int32 __stdcall CoCreateInstance(void *type, void *outer, uint32 context, void *id, void *object)',
);
const MULTITHREADED = 0;
const ANY_CONTEXT = 0x17;

/** The bytes of a GUID, whose first three groups are little-endian. */
function guid(text: string): Buffer {
  const bytes = Buffer.from(text.replaceAll('-', ''), 'hex');
  bytes.subarray(0, 4).reverse();
  bytes.subarray(4, 6).reverse();
  bytes.subarray(6, 8).reverse();
  return bytes;
}
const MMDeviceEnumerator = guid('bcde0395-e52f-467c-8e3d-c4579291692e');
const IMMDeviceEnumerator = guid('a95664d2-9614-4f35-a746-de8db63617e6');
const IAudioSessionManager2 = guid('77aa99a0-1bd6-484f-8bc7-2c654c9a9b6f');
const IAudioSessionControl2 = guid('bfb7ff88-7239-4fc9-8fa2-07c950be9c6d');

function checked(name: string, result: number): number {
  if (result < 0) throw new Error(`${name}: 0x${(result >>> 0).toString(16)}`);
  return result;
}

/** A method of a COM interface, by its position in the table, which starts with the three methods of IUnknown. */
function method(name: string, position: number, ...types: string[]) {
  const signature = koffi.proto('__stdcall', 'int32', ['void *', ...types]);
  return (object: bigint, ...args: unknown[]): number => {
    const table = koffi.decode(object, 'void *');
    const address = koffi.decode(table, position * koffi.sizeof('void *'), 'void *');
    return checked(name, koffi.call(address, signature, object, ...args));
  };
}
const queryInterface = method('IUnknown::QueryInterface', 0, 'void *', 'void *');
const enumAudioEndpoints = method('IMMDeviceEnumerator::EnumAudioEndpoints', 3, 'int', 'uint32', 'void *');
const countDevices = method('IMMDeviceCollection::GetCount', 3, 'void *');
const getDevice = method('IMMDeviceCollection::Item', 4, 'uint32', 'void *');
const activate = method('IMMDevice::Activate', 3, 'void *', 'uint32', 'void *', 'void *');
const getSessionEnumerator = method('IAudioSessionManager2::GetSessionEnumerator', 5, 'void *');
const countSessions = method('IAudioSessionEnumerator::GetCount', 3, 'void *');
const getSession = method('IAudioSessionEnumerator::GetSession', 4, 'int', 'void *');
const getState = method('IAudioSessionControl::GetState', 3, 'void *');
const getProcessId = method('IAudioSessionControl2::GetProcessId', 14, 'void *');
const isSystemSoundsSession = method('IAudioSessionControl2::IsSystemSoundsSession', 15);
const OUTPUT = 0;
const ACTIVE_DEVICE = 1;
const ACTIVE_SESSION = 1;
const YES = 0;

/** Runs a call that writes its result to an address. */
function result(call: (address: Buffer) => unknown): Buffer {
  const address = Buffer.alloc(8);
  call(address);
  return address;
}
const objectFrom = (call: (address: Buffer) => unknown): bigint => result(call).readBigUInt64LE();
const numberFrom = (call: (address: Buffer) => unknown): number => result(call).readUInt32LE();

/** The objects are never released: the process ends as soon as it has answered. */
function soundingPids(): Set<number> {
  checked('CoInitializeEx', initializeCom(null, MULTITHREADED));
  const enumerator = objectFrom((out) =>
    checked('CoCreateInstance', createInstance(MMDeviceEnumerator, null, ANY_CONTEXT, IMMDeviceEnumerator, out)),
  );
  const devices = objectFrom((out) => enumAudioEndpoints(enumerator, OUTPUT, ACTIVE_DEVICE, out));
  const pids = new Set<number>();
  let failure: unknown;
  for (let place = 0; place < numberFrom((out) => countDevices(devices, out)); place += 1) {
    try {
      const device = objectFrom((out) => getDevice(devices, place, out));
      for (const pid of pidsOf(device)) pids.add(pid);
    } catch (error) {
      failure = error; // one defective device doesn't hide the programs of the others
    }
  }
  if (failure && pids.size === 0) throw failure;
  return pids;
}

function* pidsOf(device: bigint): Generator<number> {
  const manager = objectFrom((out) => activate(device, IAudioSessionManager2, ANY_CONTEXT, null, out));
  const sessions = objectFrom((out) => getSessionEnumerator(manager, out));
  for (let place = 0; place < numberFrom((out) => countSessions(sessions, out)); place += 1) {
    const session = objectFrom((out) => getSession(sessions, place, out));
    if (numberFrom((out) => getState(session, out)) !== ACTIVE_SESSION) continue;
    const control = objectFrom((out) => queryInterface(session, IAudioSessionControl2, out));
    if (isSystemSoundsSession(control) !== YES) yield numberFrom((out) => getProcessId(control, out));
  }
}

export const soundingPrograms = (): SoundingProcess[] =>
  Array.from(soundingPids(), (pid) => ({ pid, name: programName(pid) }));
