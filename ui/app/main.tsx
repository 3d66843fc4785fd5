import '../kit/theme.css';
import { createRoot } from 'react-dom/client';
import { openRouter, RouterProvider } from '../kit/router.ts';
import { loadPreferences } from '../service/preferences.ts';
import { AppRoot } from './app-root.tsx';
import { followNavigation } from './follow-navigation.ts';
import { routeClass } from './route-class.ts';
import { HOME, routes } from './routes.ts';

// The main window's surroundings load beside its first page.
if (routeClass(location.pathname) === 'shell') void import('./app-shell.tsx');

loadPreferences();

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
