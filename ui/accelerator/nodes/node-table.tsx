/*
 * Shows a node list as a table and passes clicks back to it. `NodeRows` alone subscribes to the
 * list, so the header stays in place while the rows give way to a loading, failure or empty
 * message. Selecting a row, retrying and loading more all call the list, whose changed state then
 * renders the rows again.
 */
import { Button } from '../../kit/controls/button.tsx';
import { EmptyState } from '../../kit/display/empty-state.tsx';
import { FailedState } from '../../kit/display/failed-state.tsx';
import { LoadingState } from '../../kit/display/loading-state.tsx';
import { useStore } from '../../kit/store.ts';
import { LOAD_COLORS, type NodeList } from './node-list.ts';

/**
 * Shared by the header and the rows, which are separate grids and line up only with the same
 * columns and padding.
 */
const COLUMNS = 'grid grid-cols-[1fr_112px_56px] items-center px-3';

export function NodeTable({ list }: { list: NodeList }) {
  return (
    <div className="flex h-full flex-col">
      <div className={`${COLUMNS} h-8 shrink-0 text-hint text-muted`}>
        <span>节点名称</span>
        <span>延迟</span>
        <span>负载</span>
      </div>
      <NodeRows list={list} />
    </div>
  );
}

function NodeRows({ list }: { list: NodeList }) {
  const { loading, error, nodes, selected, more } = useStore(list);
  // Checked first because a reload leaves the earlier nodes in the state until its answer arrives.
  if (loading === 'first') return <LoadingState className="grow">加载节点中...</LoadingState>;
  // Must precede the empty check, since a failed first page has no nodes either. Retrying starts
  // over from the first page.
  if (error) {
    return (
      <FailedState title={<span className="text-danger-text">{error}</span>} onRetry={list.reload} className="grow" />
    );
  }
  if (nodes.length === 0) return <EmptyState title="暂无可用节点" className="grow" />;
  // Rows are compared with `selected` by identity, so two nodes with the same id are not both
  // marked. While a further page loads, the rows stay and just the button below them is busy.
  return (
    <div className="-mr-2 flex min-h-0 flex-col gap-0.5 overflow-y-scroll">
      {nodes.map((node, place) => (
        <button
          // biome-ignore lint/suspicious/noArrayIndexKey: the list only grows, and two pages may hold one node.
          key={place}
          type="button"
          aria-pressed={node === selected}
          onClick={() => list.select(node)}
          className={`${COLUMNS} h-10 shrink-0 rounded-s text-left -outline-offset-2 hover:bg-hover aria-pressed:bg-accent-soft aria-pressed:text-accent`}
        >
          <span className="truncate pr-3">{node.name}</span>
          <span className="flex items-center gap-2 tabular-nums" style={{ color: LOAD_COLORS[node.load] }}>
            <span className="size-1.5 rounded-full bg-current" />
            {node.delay}ms
          </span>
          <span style={{ color: LOAD_COLORS[node.load] }}>{node.load}</span>
        </button>
      ))}
      {more && (
        <Button look="ghost" size="s" busy={loading === 'more'} onClick={list.loadMore} className="my-1 self-center">
          {loading === 'more' ? '加载中...' : '加载更多'}
        </Button>
      )}
    </div>
  );
}
