import type { ReactNode } from 'react';
import { Wordmark } from '../../kit/display/wordmark.tsx';
import { desktop } from '../../service/desktop.ts';
import { WindowButtons } from '../../service/window/window-buttons.tsx';

/** The form is to the right of the picture in the desktop client, and centred in a browser. */
export function LoginFrame({ children }: { children: ReactNode }) {
  const ground = desktop.ipc
    ? 'bg-window bg-[url(/images/login/bg.webp)] bg-cover bg-left'
    : 'overflow-y-auto bg-radial from-accent-soft to-window to-70%';
  return (
    <main className={`flex h-full flex-col ${ground}`}>
      <header className="flex h-12 shrink-0 items-center justify-between pr-2 pl-5 [app-region:drag]">
        <Wordmark />
        <WindowButtons />
      </header>
      <div
        className={`flex w-93 flex-col px-8.5 pt-3 pb-6 ${desktop.ipc ? 'ml-auto min-h-0 grow' : 'm-auto min-h-138 shrink-0'}`}
      >
        {children}
      </div>
    </main>
  );
}
