import { useEffect, useState } from 'react';
import { disposables } from '../disposables.ts';

/** An object URL for the file, revoked on cleanup: `const preview = useObjectUrl(file);` */
export function useObjectUrl(file: Blob | undefined): string | undefined {
  const [url, setUrl] = useState<string>();
  useEffect(() => {
    if (!file) return setUrl(undefined);
    const owned = disposables();
    setUrl(owned.objectUrl(file));
    return owned.dispose;
  }, [file]);
  return url;
}
