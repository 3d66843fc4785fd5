import { useState } from 'react';
import { useIsOpen } from '../../kit/layers/opening.tsx';
import { createStore, useStore } from '../../kit/store.ts';
import { toggled } from '../../kit/toggled.ts';
import { getErrorMessage } from '../../service/client.ts';
import { toast } from '../../service/window/toast-store.ts';
import type { SidebarCategory, SidebarChannel } from '../channel-tree.ts';

export type DialogKind =
  | 'settings'
  | 'notifications'
  | 'nickname'
  | 'leave'
  | 'category-form'
  | 'delete-category'
  | 'edit-channel'
  | 'clone-channel'
  | 'lock-channel'
  | 'delete-channel';

interface OpenDialog {
  kind: DialogKind;
  channel?: SidebarChannel;
  category?: SidebarCategory;
  /** The request's error message, for dialogs that show it inline. */
  error?: string;
}

export interface Change {
  request: () => Promise<unknown>;
  /** The success toast. */
  done?: string;
  failed: string;
  /** Reports a failure as the dialog's `error` instead of a toast, unless the dialog has been closed. */
  failsInDialog?: boolean;
  after: () => unknown;
}

export type SidebarDialogs = ReturnType<typeof useSidebarDialogs>;

/** Tracks the dialog opened from the sidebar's menus, and the pending requests of these dialogs. */
export function useSidebarDialogs() {
  const [dialog] = useState(() => createStore<OpenDialog | undefined>(undefined));
  const shown = useStore(dialog);
  const isMounted = useIsOpen(true);
  const [pending] = useState(() => createStore<ReadonlySet<DialogKind>>(new Set()));
  const pendingNow = useStore(pending);

  return {
    shown,
    open: (next: OpenDialog) => dialog.set(next),
    close: () => dialog.set(undefined),
    isPending: (kind: DialogKind) => pendingNow.has(kind),
    /**
     * Sends the open dialog's request. Only success closes the dialog. There is at most one request per dialog kind at a
     * time, except for passwords: their dialog doesn't show that another channel is still being locked.
     */
    async submit({ request, done, failed, failsInDialog, after }: Change): Promise<void> {
      if (!shown || pending.get().has(shown.kind)) return;
      // A late response must not affect a dialog that was opened in the meantime.
      const isShown = () => isMounted() && dialog.get() === shown;
      const toggle = () => failsInDialog || pending.set((kinds) => toggled(kinds, shown.kind));
      toggle();
      try {
        await request();
      } catch (failure) {
        const error = getErrorMessage(failure, failed);
        return failsInDialog && isShown() ? dialog.set({ ...shown, error }) : toast('error', error);
      } finally {
        toggle();
      }
      if (done) toast('success', done);
      if (isShown()) dialog.set(undefined);
      await after();
    },
  };
}
