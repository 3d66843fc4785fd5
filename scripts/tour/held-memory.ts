import type { CDPSession } from 'playwright-core';

interface HeapSnapshot {
  snapshot: { meta: { node_fields: string[]; node_types: [string[]] } };
  nodes: number[];
}

/**
 * The bytes of everything that a page's scripts can still reach. Compiled code is left out: the engine goes on
 * compiling hot functions for hundreds of visits, which is bounded and no leak. So is the browser's own memory, whose
 * caches have their own limits; a detached element still counts, with its listeners and React's data for it.
 */
export async function heldMemory(cdp: CDPSession): Promise<number> {
  // DevTools retains everything that the page logs.
  await cdp.send('Runtime.discardConsoleEntries');
  await cdp.send('HeapProfiler.collectGarbage');
  const chunks: string[] = [];
  const collect = ({ chunk }: { chunk: string }) => chunks.push(chunk);
  cdp.on('HeapProfiler.addHeapSnapshotChunk', collect);
  await cdp.send('HeapProfiler.takeHeapSnapshot');
  cdp.off('HeapProfiler.addHeapSnapshotChunk', collect);

  const { snapshot, nodes } = JSON.parse(chunks.join('')) as HeapSnapshot;
  const { node_fields: fields, node_types: types } = snapshot.meta;
  const [type, size] = [fields.indexOf('type'), fields.indexOf('self_size')];
  const leftOut = ['code', 'native'].map((name) => types[0].indexOf(name));
  let bytes = 0;
  for (let node = 0; node < nodes.length; node += fields.length) {
    if (!leftOut.includes(nodes[node + type] ?? -1)) bytes += nodes[node + size] ?? 0;
  }
  return bytes;
}
