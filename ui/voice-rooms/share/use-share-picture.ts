import { useEffect, useRef, useState } from 'react';
import { sharePictures } from './share-picture.ts';

/** The user's own screen, another's live, or stills of another's. */
export type SubscribeMode = 'local' | 'live' | 'snapshot';

/** Keeps a sharer's picture in the element of `host`. Between stills and live the remote view keeps running. */
export function useSharePicture(userId: string, mode: SubscribeMode, streamVersion: number) {
  const host = useRef<HTMLDivElement>(null);
  const [streamReady, setStreamReady] = useState(false);
  const [snapshot, setSnapshot] = useState('');
  const isLocal = mode === 'local';
  const takesStills = mode === 'snapshot' && streamReady;

  // biome-ignore lint/correctness/useExhaustiveDependencies: a new version is a new stream, which is bound anew.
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
