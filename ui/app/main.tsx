// The entry bundle. Keep it small: every window, including the login, waits for these imports.
import '../kit/theme.css';
import { createRoot } from 'react-dom/client';
import { openRouter, RouterProvider } from '../kit/router.ts';
import { followPreferences, loadPreferences } from '../service/preferences/preferences.ts';
import { AppRoot } from './app-root.tsx';
import { followNavigation } from './follow-navigation.ts';
import { beginsInShell, HOME } from './route-class.ts';
import { routes } from './routes.ts';
import { claimSession } from './session.ts';

loadPreferences();
followPreferences();
// Claim the login's session while the main window's code is still loading.
if (beginsInShell()) void claimSession();

// Not awaited: the first page's chunk imports from this bundle, so a top-level await would deadlock.
const opening = openRouter(routes, HOME);
followNavigation(opening);
void opening.then((router) =>
  createRoot(document.getElementById('root') as HTMLElement).render(
    <RouterProvider value={router}>
      <AppRoot />
    </RouterProvider>,
  ),
);
