// @vitest-environment happy-dom
import { afterEach, describe, expect, test, vi } from 'vitest';
import { queryClient } from '../../../service/query-client.ts';
import { checkedBounty, defaultPublishForm, escrowLine, publicationOf, submitBountyPublish } from './publication.ts';

/**
 * The balance is in cents: 100 yuan covers the default reward of 50, but not the 101 in the table
 * below.
 */
const terms = { balance: 10_000, fee_rate: 0.05 };

// Restores the time zone, so that it can't affect the other tests.
afterEach(() => vi.unstubAllEnvs());

describe('a new bounty', () => {
  test('has its default deadline a day ahead in local time', () => {
    vi.stubEnv('TZ', 'Asia/Shanghai');
    const form = defaultPublishForm(Date.parse('2099-05-01T20:30:00Z'));
    // 20:30 UTC on 1 May is 04:30 on 2 May in Shanghai, and one day is added to that.
    expect(form.deadline).toBe('2099-05-03T04:30');
    // Converting back must give the same instant in UTC. The distant year keeps the deadline ahead
    // of the real clock.
    expect(checkedBounty({ ...form, reward: '100' }, terms).applicationDeadline).toBe('2099-05-02T20:30:00.000Z');
  });

  test.each([
    [{ title: ' 三个字 ', reward: '0' }, terms, '任务标题至少填写 4 个字'],
    [{ description: '只写了七个字。' }, terms, '请补充更完整的任务说明'],
    [{ reward: '0' }, terms, '请输入有效的赏金金额'],
    [{ deadline: '' }, terms, '请选择未来的报名截止时间'],
    [{ deadline: '2020-01-01T00:00' }, terms, '请选择未来的报名截止时间'],
    [{}, undefined, '请先读取余额及平台费率'],
    [{ reward: '101' }, terms, '余额不足，无法托管赏金'],
  ])('is rejected with %j and the terms %j', (change, known, refusal) => {
    // Each row spoils an otherwise valid form. The first title has only three characters once
    // trimmed, and its reward of 0 shows that the title is checked first.
    expect(() => checkedBounty({ ...defaultPublishForm(), ...change }, known)).toThrow(refusal);
  });

  test.each([
    ['50', 0.05, '托管 ¥50.00。平台服务费 5.00%，预计接单者到账 ¥47.50。'],
    ['1', 0.29, '到账 ¥0.71。'],
    ['1', 0.055, '到账 ¥0.95。'],
    ['', 0.05, '托管 ¥0.00。'],
  ])('of "%s" yuan at a rate of %d is calculated in cents', (reward, fee_rate, line) => {
    // At 0.29 the fee on 100 cents must be 29, despite the floating-point product just below it.
    // At 0.055 the fee of 5.5 cents is rounded down to 5, which leaves 0.95.
    expect(escrowLine({ fee_rate }, reward)).toContain(line);
  });

  test('is sent one at a time, and a failure refetches the terms', async () => {
    const termsKey = ['bounty-publish-terms', '1'];
    // Puts an entry in the cache, so that its invalidation can be observed later.
    queryClient.setQueryData(termsKey, {});
    const onPublish = vi.fn(() => Promise.reject(new Error('no answer')));
    const submit = () => submitBountyPublish({ viewerId: '1', form: defaultPublishForm(), terms, onPublish });
    // The second call finds the first still pending and returns without publishing.
    await Promise.all([submit(), submit()]);
    expect(onPublish).toHaveBeenCalledOnce();
    expect(publicationOf('1').state.get().failure).toMatchObject({ message: 'no answer' });
    expect(queryClient.getQueryState(termsKey)?.isInvalidated).toBe(true);
    // A failure ends the pending state, so another attempt goes through.
    await submit();
    expect(onPublish).toHaveBeenCalledTimes(2);
  });
});
