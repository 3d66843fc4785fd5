// The entry bundle. Keep it small: every window, including the login, waits for these imports.
import '../kit/theme.css';
import { flushSync } from 'react-dom';
import { createRoot } from 'react-dom/client';
import { openRouter, RouterProvider } from '../kit/router.ts';
import { ChatFrame } from '../messaging/conversations/chat-frame.tsx';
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
const root = createRoot(document.getElementById('root') as HTMLElement);
// The chat window is shown at its first paint, and must then already have a title bar to be moved and closed by.
if (location.pathname === '/chat') flushSync(() => root.render(<ChatFrame />));
void opening.then((router) =>
  root.render(
    <RouterProvider value={router}>
      <AppRoot />
    </RouterProvider>,
  ),
);
