import { useRouter } from '../../kit/router.ts';
import { desktop } from '../desktop.ts';

/**
 * Shows a page of the application: in the main window where there is one, else in this one.
 * `const openInMain = useOpenInMain(); openInMain('/i/abc123');`
 */
export function useOpenInMain(): (link: string) => void {
  const router = useRouter();
  return (link) => {
    if (desktop.appNavigation) desktop.appNavigation.openInMain(link);
    else void router.push(link);
  };
}
