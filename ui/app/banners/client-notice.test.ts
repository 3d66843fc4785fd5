import { expect, test } from 'vitest';
import { operationsConfig } from '../../service/runtime-config.ts';
import { clientNotice } from './client-notice.ts';

const now = Date.parse('2026-05-21T20:00:00+08:00');
const notice = (client_notice: object) =>
  clientNotice(operationsConfig({ revision: 'r7', sections: { client_notice } }), now);

test('a notice has a title and a version, also when nobody gave it any', () => {
  expect(notice({ enabled: true, content: '今晚升级' })).toMatchObject({
    version: 'r7',
    title: '平台公告',
    content: '今晚升级',
    dismissible: true,
  });
});

test.each([
  ['from its first moment', { starts_at: '2026-05-21T20:00:00+08:00' }, true],
  ['not before', { starts_at: '2026-05-21T20:00:01+08:00' }, false],
  ['not in its last moment', { ends_at: '2026-05-21T20:00:00+08:00' }, false],
  ['with bounds that nobody can read', { starts_at: 'soon', ends_at: null }, true],
  ['not without words', { content: ' \n' }, false],
  ['not unless it is switched on', { enabled: 'true' }, false],
])('a notice shows %s', (_, fields, shows) => {
  expect(notice({ enabled: true, content: '今晚升级', ...fields }) !== undefined).toBe(shows);
});
