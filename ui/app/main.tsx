// Every window, and first of all the login, waits for what is imported here.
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
// The login hands its session over while the main window's code is on its way.
if (beginsInShell()) void claimSession();

// Not awaited: the first page's code imports from this file's bundle, and each would wait for the other.
const opening = openRouter(routes, HOME);
followNavigation(opening);
void opening.then((router) =>
  createRoot(document.getElementById('root') as HTMLElement).render(
    <RouterProvider value={router}>
      <AppRoot />
    </RouterProvider>,
  ),
);
