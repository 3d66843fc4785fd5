/*
 * Puts a title bar with a back button and window controls above a standalone page. The back button
 * goes to HOME whatever page came before, and the close flow supplies a question that the header
 * renders beside the controls.
 */
import type { ReactNode } from 'react';
import { IconButton } from '../kit/controls/icon-button.tsx';
import { ArrowLeftIcon } from '../kit/display/icons.ts';
import { useRouter } from '../kit/router.ts';
import { WindowButtons } from '../service/window/window-buttons.tsx';
import { HOME } from './route-class.ts';
import { useCloseFlow } from './title-bar/close-flow.tsx';

/** The main window's bar on a standalone page: a back button and the window controls. */
export function PlainBar({ children }: { children: ReactNode }) {
  const router = useRouter();
  // The hook returns what to display, so its result must stay in the markup below for the question
  // to appear.
  const closeQuestion = useCloseFlow();
  // A drag region swallows clicks, so the back button has to opt out of it with no-drag.
  return (
    <div className="flex h-full flex-col">
      <header className="flex h-12 shrink-0 items-center justify-between bg-rail px-3 [app-region:drag]">
        <IconButton label="返回" className="[app-region:no-drag]" onClick={() => router.push(HOME)}>
          <ArrowLeftIcon />
        </IconButton>
        <WindowButtons maximizable />
        {closeQuestion}
      </header>
      <div className="min-h-0 grow">{children}</div>
    </div>
  );
}
