import type { CDPSession } from 'playwright-core';

interface HeapSnapshot {
  snapshot: { meta: { node_fields: string[]; node_types: [string[]]; edge_fields: string[]; edge_types: [string[]] } };
  nodes: number[];
  edges: number[];
}

/**
 * The bytes of the data that a page's scripts can still reach. Compiled code, object shapes and what only they hold are
 * left out: the engine goes on compiling for hundreds of visits, which is bounded and no leak. The browser's own objects
 * are followed but not counted, since they include DevTools' records of every request.
 */
function dataBytes({ snapshot: { meta }, nodes, edges }: HeapSnapshot): number {
  const [nodeWidth, edgeWidth] = [meta.node_fields.length, meta.edge_fields.length];
  const ofNode = (node: number, field: string) => nodes[node + meta.node_fields.indexOf(field)] ?? 0;
  const ofEdge = (edge: number, field: string) => edges[edge + meta.edge_fields.indexOf(field)] ?? 0;
  const firstEdges = [0];
  for (let node = 0, edge = 0; node < nodes.length; node += nodeWidth) {
    edge += ofNode(node, 'edge_count') * edgeWidth;
    firstEdges.push(edge);
  }

  let bytes = 0;
  const reached = new Set([0]);
  for (const node of reached) {
    const type = meta.node_types[0][ofNode(node, 'type')];
    if (type === 'code' || type === 'object shape') continue;
    if (type !== 'native') bytes += ofNode(node, 'self_size');
    const [first = 0, end = 0] = firstEdges.slice(node / nodeWidth, node / nodeWidth + 2);
    for (let edge = first; edge < end; edge += edgeWidth) {
      if (meta.edge_types[0][ofEdge(edge, 'type')] !== 'weak') reached.add(ofEdge(edge, 'to_node'));
    }
  }
  return bytes;
}

/** The size of a page's live data, from a heap snapshot. */
export async function heldMemory(cdp: CDPSession): Promise<number> {
  // DevTools retains everything that the page logs.
  await cdp.send('Runtime.discardConsoleEntries');
  await cdp.send('HeapProfiler.collectGarbage');
  const chunks: string[] = [];
  const collect = ({ chunk }: { chunk: string }) => chunks.push(chunk);
  cdp.on('HeapProfiler.addHeapSnapshotChunk', collect);
  await cdp.send('HeapProfiler.takeHeapSnapshot');
  cdp.off('HeapProfiler.addHeapSnapshotChunk', collect);
  await cdp.send('HeapProfiler.disable');
  return dataBytes(JSON.parse(chunks.join('')));
}
