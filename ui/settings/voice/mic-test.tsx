/*
 * Runs a microphone test behind a toggle button and draws the measured level as bars. The button
 * only flips `testing`; an effect starts the meter when that turns true and releases it when it
 * turns false or the component unmounts.
 */
import { useEffect, useRef, useState } from 'react';
import { IconButton } from '../../kit/controls/icon-button.tsx';
import { debug } from '../../kit/debug.ts';
import { MicIcon } from '../../kit/display/icons.ts';
import { toast } from '../../service/window/toast-store.ts';
import { LevelBars } from '../../voice/mic-test/level-bars.tsx';
import { MicLevelMeter } from '../../voice/mic-test/mic-level-meter.ts';

/** Shows the level of the system's default input. The devices' names may be readable only once a test has begun. */
export function MicTest({ enumerateDevices }: { enumerateDevices: () => void }) {
  const [meter] = useState(() => new MicLevelMeter());
  const [testing, setTesting] = useState(false);
  // Outlives a single test, so repeated failures show one toast per mount, while the debug log
  // records each of them.
  const warned = useRef(false);

  useEffect(() => {
    if (!testing) return;
    const timer = setTimeout(enumerateDevices, 300);
    const release = meter.start('', {
      onFail(error) {
        debug('[VoiceTab] 麦克风测试 getUserMedia 失败:', error);
        if (!warned.current) toast('error', '无法访问麦克风，请检查系统权限');
        warned.current = true;
      },
    });
    // The timer is cleared too, so a test stopped within 300 ms doesn't enumerate. A new
    // `enumerateDevices` identity would also run this and restart the test, so callers should pass
    // a stable function.
    return () => {
      clearTimeout(timer);
      release();
    };
  }, [testing, meter, enumerateDevices]);

  return (
    <div className="flex items-center gap-4 py-2">
      <IconButton
        label="麦克风测试"
        look="filled"
        size="l"
        tip={false}
        on={testing}
        onClick={() => setTesting(!testing)}
        className="size-11 rounded-l aria-pressed:bg-window aria-pressed:text-accent"
      >
        <MicIcon />
      </IconButton>
      <LevelBars level={meter.level} />
    </div>
  );
}
