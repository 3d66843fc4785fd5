// @vitest-environment happy-dom
import { describe, expect, test } from 'vitest';
import { settings } from '../../service/settings.ts';
import { buildCompanionShareUrl, extractCompanionShare } from './companion-share.ts';
import { messagePlainText, parseGameCard, serializeGameCard } from './game-card.ts';

const base = settings.SERVICE_BASE_URL;

describe('message texts', () => {
  test.each([
    [serializeGameCard({ gameName: '星海', value: 'No.7|a' }), { gameName: '星海', value: 'No.7|a' }],
    ['[gamecard]星海||7|a[/gamecard]', { gameName: '星海', gameIcon: '', value: '7|a' }],
    ['[gamecard]{}[/gamecard]', undefined],
    ['[gamecard]{"gameName":" ","value":"7"}[/gamecard]', undefined],
    ['看 [gamecard]星海||7[/gamecard]', undefined],
  ])('parses a game card: %s', (text, card) => {
    expect(parseGameCard(text)).toEqual(card);
    expect(messagePlainText(text)).toBe(card ? `${card.gameName} ${card.value}` : text);
  });

  const share = `${base}/discover/?tab=companion-service&coach_id=12`;

  test('a companion link is built on the web origin where the page has none', () => {
    expect(buildCompanionShareUrl(12, 'app://.')).toBe(share);
    expect(buildCompanionShareUrl(12, 'https://me:pw@zovo.example')).toBe(share);
    expect(buildCompanionShareUrl(0)).toBe('');
  });

  test.each([
    [`< ${share} >`, 12],
    ['http://localhost:3000/discover?tab=companion-service&coach_id=12', 12],
    ['https://elsewhere.example/discover/?tab=companion-service&coach_id=12', undefined],
    [`${share}&coach_id=13`, undefined],
    [`${share}#`, undefined],
    [share.replace('=12', '=012'), undefined],
    [`${share} 看看`, undefined],
  ])('parses a companion share: %s', (text, coachId) => {
    expect(extractCompanionShare(text)?.coachId).toBe(coachId);
  });

  test('a hostile code fence is processed in linear time', () => {
    const text = '~'.repeat(100_000) + '\n'.repeat(100_000);
    expect(messagePlainText(text)).toBe(text);
  });

  test('a copied text loses its escapes, but code keeps its backslashes', () => {
    const code = '`a\\*b`\n```\n/\\./\n```';
    expect(messagePlainText(`长\\*宽*高 C:\\Games ${code}`)).toBe(`长*宽*高 C:\\Games ${code}`);
  });
});
