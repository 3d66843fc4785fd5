import { describe, expect, test } from 'vitest';
import { operationsConfig } from '../../service/runtime-config.ts';
import { clientNotice } from './client-notice.ts';

const now = Date.parse('2026-05-21T20:00:00+08:00');
const notice = (client_notice: object) =>
  clientNotice(operationsConfig({ revision: 'r7', sections: { client_notice } }), now);

describe('clientNotice', () => {
  test('defaults the title and the version', () => {
    expect(notice({ enabled: true, content: '今晚升级' })).toMatchObject({
      version: 'r7',
      title: '平台公告',
      content: '今晚升级',
      dismissible: true,
    });
  });

  test.each([
    ['shows at its start time', { starts_at: '2026-05-21T20:00:00+08:00' }, true],
    ['is hidden before its start time', { starts_at: '2026-05-21T20:00:01+08:00' }, false],
    ['is hidden at its end time', { ends_at: '2026-05-21T20:00:00+08:00' }, false],
    ['shows when its dates are invalid', { starts_at: 'soon', ends_at: null }, true],
    ['is hidden without content', { content: ' \n' }, false],
    ['is hidden unless enabled is true', { enabled: 'true' }, false],
  ])('a notice %s', (_, fields, shows) => {
    expect(notice({ enabled: true, content: '今晚升级', ...fields }) !== undefined).toBe(shows);
  });
});
