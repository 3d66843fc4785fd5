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

interface HeldPort {
  port: number;
  release(): Promise<void>;
}

/** Keeps the usual port, or a free one if it is in use, from other programs until it is released. */
export const holdPort = (usual = 0): Promise<HeldPort> =>
  new Promise((resolve) => {
    const holder = createServer((socket) => socket.destroy()); // an open connection would delay the release
    holder.on('error', () => holder.listen(0, '127.0.0.1'));
    holder.on('listening', () => {
      const { port } = holder.address() as AddressInfo;
      resolve({ port, release: () => new Promise((released) => holder.close(() => released())) });
    });
    holder.listen(usual, '127.0.0.1');
  });

export async function freePort(usual?: number): Promise<number> {
  const { port, release } = await holdPort(usual);
  await release();
  return port;
}
