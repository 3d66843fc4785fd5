import { useEffect, useState } from 'react';
import { disposables } from '../disposables.ts';

/** An address under which this page can show a file: `const preview = useObjectUrl(file);` */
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
