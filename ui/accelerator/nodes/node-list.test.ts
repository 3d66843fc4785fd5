/*
 * Exercises the paging of a node list against a scripted library. `listOf` hands out the given
 * answers one per request, so the tests can count requests as well as look at the resulting state.
 */
import { describe, expect, test, vi } from 'vitest';
import { createNodeList } from './node-list.ts';

/**
 * Each delay doubles as the node's id.
 */
const page = (delays: number[], more = false) => ({
  code: 0,
  data: { nodesinfo: delays.map((delay) => ({ id: delay, delay })), more },
});
function listOf(regionId: number, answers: object[], ready = true) {
  const [getNodes, toast] = [vi.fn(async () => answers.shift() as never), vi.fn()];
  return {
    list: createNodeList(regionId, { bridge: { getNodes }, ensureSdkReady: async () => ready, toast }),
    getNodes,
    toast,
  };
}

describe('the node list', () => {
  test('keeps its nodes when a further page fails', async () => {
    const { list, toast } = listOf(1, [page([29, 30], true), { code: -1 }, page([60])]);
    await list.loadOnce();
    // This page fails with a toast, but `more` stays true, so the next call can ask again.
    await list.loadMore();
    expect(toast).toHaveBeenCalledWith('error', '加载更多失败');
    await list.loadMore();
    // The delays 29, 30 and 60 sit at the limits of the load labels, and the first node stays
    // selected as pages are added.
    expect(list.get()).toMatchObject({
      nodes: [{ load: '空闲' }, { load: '一般' }, { load: '繁忙' }],
      selected: { id: 29 },
      more: false,
    });
  });

  test.each([
    ['an empty region', 1, page([]), true, 1, undefined],
    ['a region without an id', 0, page([1]), true, 0, undefined],
    ['an error response', 1, { code: -1 }, true, 1, '节点获取失败（code=-1）'],
    ['a library that is not ready', 1, page([1]), false, 0, '加速器初始化失败，请稍后重试'],
  ])('is not requested again after %s', async (_name, regionId, answer, ready, asked, error) => {
    const { list, getNodes } = listOf(regionId, [answer], ready);
    await list.loadOnce();
    // Must add no request, even though the first call failed, found nothing or was refused.
    await list.loadOnce();
    expect([getNodes.mock.calls.length, list.get().nodes, list.get().error]).toEqual([asked, [], error]);
  });

  test('requests one page at a time, and none after another region was chosen', async () => {
    const { list, getNodes } = listOf(1, [page([10], true), page([20], true)]);
    await list.loadOnce();
    // The first call marks the list as loading before it waits, so the second returns at once.
    await Promise.all([list.loadMore(), list.loadMore()]);
    list.drop();
    await list.loadMore();
    // One request for the first page and one for the pair; the dropped list asks for nothing.
    expect(getNodes).toHaveBeenCalledTimes(2);
  });
});
