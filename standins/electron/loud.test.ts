import { describe, expect, test } from 'vitest';
import { app, dialog, screen } from './electron.ts';

describe('loud', () => {
  test('reading a member that the stand-in lacks throws with its name', () => {
    const lacks = (name: string) => `The stand-in for electron lacks ${name}`;
    expect(() => Reflect.get(dialog, 'showCertificateTrustDialog')).toThrow(lacks('dialog.showCertificateTrustDialog'));
    expect(() => Reflect.get(app, 'relaunch')).toThrow(lacks('App.relaunch'));
    expect(screen.getAllDisplays()).toHaveLength(1);
  });
});
