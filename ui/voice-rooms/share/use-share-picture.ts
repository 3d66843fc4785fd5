import { useEffect, useRef, useState } from 'react';
import { sharePictures } from './share-picture.ts';

/** The user's own screen, a remote screen live, or snapshots of a remote screen. */
export type SubscribeMode = 'local' | 'live' | 'snapshot';

/** Shows a sharer's video in the `host` element. The remote view keeps running between snapshot and live modes. */
export function useSharePicture(userId: string, mode: SubscribeMode, streamVersion: number) {
  const host = useRef<HTMLDivElement>(null);
  const [streamReady, setStreamReady] = useState(false);
  const [snapshot, setSnapshot] = useState('');
  const isLocal = mode === 'local';
  const takesStills = mode === 'snapshot' && streamReady;

  // biome-ignore lint/correctness/useExhaustiveDependencies: a new version is a new stream, which must be rebound.
  useEffect(() => {
    if (!host.current) return;
    const onReady = () => setStreamReady(true);
    const end = isLocal
      ? sharePictures.showLocal(host.current, onReady)
      : sharePictures.showRemote(userId, host.current, onReady);
    return () => {
      end();
      setStreamReady(false);
    };
  }, [userId, isLocal, streamVersion]);

  useEffect(() => {
    if (!takesStills) return;
    const end = sharePictures.takeStills(userId, setSnapshot);
    return () => {
      end();
      setSnapshot('');
    };
  }, [userId, takesStills]);

  return { host, streamReady, snapshot };
}
