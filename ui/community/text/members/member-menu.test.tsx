// @vitest-environment happy-dom
import { act } from 'react';
import { describe, expect, test } from 'vitest';
import { createStore } from '../../../kit/store.ts';
import { testRoot } from '../../../kit/test-dom.ts';
import { VoiceContext } from '../../../voice/react/use-voice.ts';
import { initialVoiceState, type VoiceContextValue } from '../../../voice/voice.ts';
import { MemberMenu } from './member-menu.tsx';

/**
 * Only the fields that the menu reads matter here, hence the cast. Member 1 is in the call with a
 * playback volume of 30; member 2 is absent.
 */
const voice = createStore({
  ...initialVoiceState,
  participants: [{ id: '1', name: '阿飞', avatar: '' }],
  userVolumes: new Map([['1', 30]]),
} as unknown as VoiceContextValue);

describe('the member menu', () => {
  test.each([
    ['in the viewer’s call shows the playback volume', '1', '30'],
    ['outside the call shows the value stored in the panel', '2', '70'],
  ])('the volume of a member %s', (_, memberId, shown) => {
    const root = testRoot();
    // Both members have 70 stored, so a shown 30 can only come from the call.
    const volumes = createStore<Record<string, number>>({ 1: 70, 2: 70 });
    // `act` flushes the render before the slider is looked up.
    act(() =>
      root.render(
        <VoiceContext value={voice}>
          <MemberMenu
            memberId={memberId}
            isSelf={false}
            volumes={volumes}
            anchorRect={{ x: 0, y: 0 }}
            onClose={() => {}}
          />
        </VoiceContext>,
      ),
    );
    // An input's value is a string, so the expected volumes are strings too.
    expect(document.querySelector<HTMLInputElement>('[type=range]')?.value).toBe(shown);
  });
});
