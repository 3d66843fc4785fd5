import { useState } from 'react';
import { createStore, useStore } from '../../kit/store.ts';
import { toggled } from '../../kit/toggled.ts';
import { getErrorMessage } from '../../service/client.ts';
import { toast } from '../../service/window/toast-store.ts';
import type { SidebarCategory, SidebarChannel } from '../channel-tree.ts';
import { send } from '../requests.ts';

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
  /** Why its request failed, for the dialog that says so itself. */
  error?: string;
}

interface Change {
  request: Parameters<typeof send>[0];
  /** The notice of success. */
  done?: string;
  failed: string;
  /** A failure becomes the dialog's `error` in place of a notice. */
  failsInDialog?: boolean;
  after: () => unknown;
}

export type SidebarDialogs = ReturnType<typeof useSidebarDialogs>;

/** The one dialog that the sidebar's menus have opened, and the requests that such dialogs have sent. */
export function useSidebarDialogs() {
  const [shown, open] = useState<OpenDialog>();
  const [pending] = useState(() => createStore<ReadonlySet<DialogKind>>(new Set()));
  const pendingNow = useStore(pending);

  return {
    shown,
    open,
    close: () => open(undefined),
    isPending: (kind: DialogKind) => pendingNow.has(kind),
    /** Sends what the shown dialog confirms, one request of a kind at a time. Only success closes it. */
    async submit({ request, done, failed, failsInDialog, after }: Change): Promise<void> {
      if (!shown || pending.get().has(shown.kind)) return;
      // A late response leaves alone a dialog that was opened in the meantime.
      const replace = (next?: OpenDialog) => open((now) => (now === shown ? next : now));
      pending.set((kinds) => toggled(kinds, shown.kind));
      try {
        await send(request);
      } catch (failure) {
        const error = getErrorMessage(failure, failed);
        return failsInDialog ? replace({ ...shown, error }) : toast('error', error);
      } finally {
        pending.set((kinds) => toggled(kinds, shown.kind));
      }
      if (done) toast('success', done);
      replace(undefined);
      await after();
    },
  };
}
