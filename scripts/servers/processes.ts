// Child processes that run beside a script and exit with it.
import { type ChildProcess, type SpawnOptions, spawn } from 'node:child_process';
import { type AddressInfo, createServer } from 'node:net';

const children = new Set<ChildProcess>();
process.on('exit', () => {
  for (const child of children) child.kill();
});
for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP'] as const) process.on(signal, () => process.exit(0));

export function spawnOwned(command: string, args: string[], options: SpawnOptions): ChildProcess {
  const child = spawn(command, args, options);
  children.add(child);
  return child.on('exit', () => children.delete(child));
}

/** The usual port, or a free one if it is in use. */
export const freePort = (usual = 0): Promise<number> =>
  new Promise((resolve) => {
    const probe = createServer();
    probe.on('error', () => probe.listen(0, '127.0.0.1'));
    probe.on('listening', () => {
      const { port } = probe.address() as AddressInfo;
      probe.close(() => resolve(port));
    });
    probe.listen(usual, '127.0.0.1');
  });
