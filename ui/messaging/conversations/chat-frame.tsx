import type { ReactNode } from 'react';
import { ChatIcon } from '../../kit/display/icons.ts';
import { WindowButtons } from '../../service/window/window-buttons.tsx';

/** The two panes before their code has loaded. */
const EMPTY_PANES = (
  <div className="flex grow">
    <div className="w-66 bg-panel" />
    <div className="grow bg-page" />
  </div>
);

/** The chat window's title bar and content. Part of the entry bundle, so keep the imports few. */
export function ChatFrame({ children = EMPTY_PANES }: { children?: ReactNode }) {
  return (
    <div className="flex h-full flex-col">
      <header className="flex h-12 shrink-0 items-center gap-2 bg-rail pr-3 pl-5 text-muted [app-region:drag]">
        <ChatIcon className="size-4.5" />
        <span className="mr-auto font-medium">消息</span>
        <WindowButtons maximizable />
      </header>
      <main className="flex min-h-0 grow flex-col">{children}</main>
    </div>
  );
}
