import '../kit/theme.css';
import { createRoot } from 'react-dom/client';
import { openRouter, RouterProvider } from '../kit/router.ts';
import { AppRoot } from './app-root.tsx';
import { HOME, routes } from './routes.ts';

const router = await openRouter(routes, HOME);
createRoot(document.getElementById('root') as HTMLElement).render(
  <RouterProvider value={router}>
    <AppRoot />
  </RouterProvider>,
);
