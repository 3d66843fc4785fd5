/*
 * Measures how long the acceleration process takes to answer a status request over its socket, and
 * reports the median of many rounds.
 */
import { once } from 'node:events';
import { encodeHelperFrame } from '../../helper/protocol.ts';
import { openHelperConnection } from '../../web/main/acceleration/open-helper-connection.ts';
import { startHelper } from '../acceleration.ts';
import { type Figure, median } from './figure.ts';

const ROUNDS = 2000;

export async function measure(): Promise<Figure[]> {
  const { socket } = await openHelperConnection(async (options) => void startHelper(options)).connected;
  const ask = async (action: 'getStatus' | 'dispose', round = 0) => {
    const start = performance.now();
    socket.write(encodeHelperFrame({ type: 'request', id: String(round), action, payload: {} }));
    await once(socket, 'data');
    return performance.now() - start;
  };
  // Rounds run strictly one after another: `ask` takes the next data on the socket as its answer,
  // so overlapping requests would be mixed up.
  const times: number[] = [];
  for (let round = 0; round < ROUNDS; round += 1) times.push(await ask('getStatus', round));
  await ask('dispose');
  return [{ name: 'Round trip to the acceleration process', value: median(times), unit: 'ms', aim: 1 }];
}
