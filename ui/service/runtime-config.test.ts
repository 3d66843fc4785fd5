// @vitest-environment happy-dom
import { describe, expect, it, vi } from 'vitest';
import {
  clientBootstrapQuery,
  getRuntimeStringList,
  getRuntimeText,
  isRuntimeNavigationVisible,
  operationsConfig,
} from './runtime-config.ts';

describe('runtime configuration', () => {
  it('merges the service’s configuration over the defaults', () => {
    const { revision, section, isEnabled } = operationsConfig(
      { sections: { support: { working_hours: '全天' }, help_center: { categories: [] }, legal: [], navigation: 'x' } },
      [{ key: 'shop_exchange', enabled: false }],
    );
    expect(revision).toBe('fallback');
    expect(section('support')).toMatchObject({ enabled: true, working_hours: '全天' });
    expect([section('help_center'), section('legal'), section('navigation')]).toEqual([
      { categories: [] },
      {},
      { items: [] },
    ]);
    expect([isEnabled('shop_exchange'), isEnabled('invite_activity')]).toEqual([false, true]);
    expect(isEnabled('community_read_only', false)).toBe(false);
    const numeric = operationsConfig(undefined, [{ key: 'shop_exchange', enabled: 0 as never }]);
    expect(numeric.isEnabled('shop_exchange')).toBe(false);
  });

  it('ignores invalid configured values', () => {
    expect([getRuntimeText(' ', 'x'), getRuntimeText(' a ', 'x')]).toEqual(['x', ' a ']);
    expect([getRuntimeStringList(['', ' ', 3], ['x']), getRuntimeStringList([3, 'a'], ['x'])]).toEqual([['x'], ['a']]);
    const navigation = { items: [[], null, { key: 'invite_activity', visible: false }] };
    expect(isRuntimeNavigationVisible(navigation, 'invite_activity')).toBe(false);
    expect(isRuntimeNavigationVisible(navigation, 'accelerator_service')).toBe(true);
    expect(isRuntimeNavigationVisible({}, 'invite_activity')).toBe(true);
  });

  it('falls back to the last stored configuration', async () => {
    const answers = [
      new Response(null, { status: 500 }),
      Response.json({ data: { revision: '7', sections: {} } }),
      Response.json({ data: { sections: [] } }),
      new Response(null, { status: 304 }),
    ];
    vi.stubGlobal('fetch', async () => answers.shift() ?? Promise.reject(new TypeError('Failed to fetch')));
    await expect(clientBootstrapQuery.queryFn()).rejects.toThrow('获取客户端运行时配置失败');
    for (let i = 0; i < 4; i += 1)
      expect(await clientBootstrapQuery.queryFn()).toEqual({ revision: '7', sections: {} });
  });
});
