/** The nodes of one region, which the acceleration library lists page by page. */

import type { Bridge } from '../../../bridge/channels.ts';
import type { NodeListResult } from '../../../bridge/payloads.ts';
import { asNumber, recordsOf, textOf } from '../../kit/record.ts';
import { createStore } from '../../kit/store.ts';
import { getErrorMessage } from '../../service/client.ts';

/**
 * Exclusive upper limits in milliseconds, in ascending order because the first fit is taken: 29 is
 * 空闲, 30 is 一般, and 60 fits neither and becomes 繁忙.
 */
const NODE_LOAD_LABELS = [
  [30, '空闲'],
  [60, '一般'],
] as const;
/**
 * The keys are the labels shown, and the type of `load` derives from them, so a label without a
 * color does not compile.
 */
export const LOAD_COLORS = { 空闲: '#6ce691', 一般: '#f5a623', 繁忙: '#e04646' };

export interface AcceleratorNode {
  id: number;
  name: string;
  /** Milliseconds. */
  delay: number;
  load: keyof typeof LOAD_COLORS;
}

interface NodeListState {
  /**
   * Absent when idle. Either value blocks both `reload` and `loadMore`, so one list has at most
   * one request under way.
   */
  loading?: 'first' | 'more';
  nodes: AcceleratorNode[];
  selected?: AcceleratorNode;
  more: boolean;
  /**
   * Comes from a failed first page only; a failed further page raises a toast and leaves the nodes
   * visible.
   */
  error?: string;
}

interface NodeListDeps {
  bridge?: Pick<Bridge['accelerator'], 'getNodes'>;
  ensureSdkReady(): Promise<boolean>;
  toast(type: 'error', message: string): void;
}

const nodesOf = ({ nodesinfo }: NodeListResult['data']): AcceleratorNode[] =>
  recordsOf(nodesinfo).map((entry) => {
    const delay = asNumber(entry.delay) ?? 0;
    const load = NODE_LOAD_LABELS.find(([below]) => delay < below)?.[1] ?? '繁忙';
    return { id: entry.id, name: textOf(entry.nodename), delay, load };
  });

export type NodeList = ReturnType<typeof createNodeList>;

/**
 * A list serves one region for its whole life. Its state is in the store, while the two flags
 * below are private, since nothing on screen depends on them.
 */
export function createNodeList(regionId: number, { bridge, ensureSdkReady, toast }: NodeListDeps) {
  const store = createStore<NodeListState>({ nodes: [], more: false });
  const set = (changes: Partial<NodeListState>) => store.set((state) => ({ ...state, ...changes }));
  // Set with the first request whatever its outcome, so `loadOnce` does not repeat a failed or
  // empty one; `reload` still can.
  let asked = false;
  // Not reset anywhere: a region chosen again needs a new list.
  let dropped = false;

  /** Returns a page, or an error message. */
  async function fetchPage(more: boolean): Promise<Pick<NodeListState, 'nodes' | 'more'> | string> {
    const tag = `[switch-node-modal] ${more ? 'fetchMoreNodes' : 'fetchNodes'}`;
    console.log(`${tag} serverId=`, regionId);
    try {
      // Only a first page prepares the library, since a further page follows a first one that
      // succeeded. The region may change during this wait, which is why `dropped` is checked after
      // it.
      if (!more && !(await ensureSdkReady())) return '加速器初始化失败，请稍后重试';
      // The library has a single paging cursor: a stale request would move it away from the region now shown.
      if (dropped || !bridge) return { nodes: [], more: false };
      const { code, msg, data } = (await bridge.getNodes(regionId, more)) as Partial<NodeListResult>;
      if (code !== 0 || !data) {
        console.warn(`${tag} failed code=`, code, msg);
        return msg || (more ? '加载更多失败' : `节点获取失败（code=${code}）`);
      }
      const page = { nodes: nodesOf(data), more: Boolean(data.more) };
      console.log(`${tag} ok count=`, page.nodes.length, 'more=', page.more);
      return page;
    } catch (error) {
      console.error(`${tag} exception:`, error);
      // Exceptions become messages too, so the callers get past their await and clear `loading`.
      return getErrorMessage(error, more ? '加载更多异常' : '节点获取异常');
    }
  }

  async function reload(): Promise<void> {
    // A region without an id would terminate the acceleration process, and any run with it.
    if (!bridge || regionId <= 0 || store.get().loading) return;
    asked = true;
    // Set before anything is awaited, so a second call in the meantime is turned away.
    set({ loading: 'first', error: undefined });
    const page = await fetchPage(false);
    // Replaces the whole state instead of merging, which also clears `loading` and the old
    // selection. The first node is preselected; an empty page selects none.
    store.set(
      typeof page === 'string' ? { nodes: [], more: false, error: page } : { ...page, selected: page.nodes[0] },
    );
  }

  return {
    get: store.get,
    subscribe: store.subscribe,
    reload,
    loadOnce: () => (asked ? undefined : reload()),
    select: (selected: AcceleratorNode) => set({ selected }),

    async loadMore(): Promise<void> {
      if (!store.get().more || store.get().loading) return;
      set({ loading: 'more' });
      const page = await fetchPage(true);
      // The nodes are read after the wait and just these two fields change, so a node selected
      // meanwhile stays selected. After a failure `more` remains true and the page can be
      // requested again.
      if (typeof page !== 'string') set({ nodes: [...store.get().nodes, ...page.nodes], more: page.more });
      else if (!dropped) toast('error', page);
      set({ loading: undefined });
    },

    /** Call when another region is chosen: no further pages are requested. */
    drop(): void {
      dropped = true;
    },
  };
}
