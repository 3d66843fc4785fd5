/*
 * Decides what happens when the window is asked to close. A remembered choice is carried out at
 * once; otherwise the dialog opens, and its confirmation saves the choice if wanted and then
 * carries it out.
 */
import { type ReactNode, useEffect, useState } from 'react';
import { desktop } from '../../service/desktop.ts';
import { CLOSE_BEHAVIOR } from '../../service/preferences/close-behavior.ts';
import { toast } from '../../service/window/toast-store.ts';
import { CloseBehaviorDialog, type CloseChoice } from './close-behavior-dialog.tsx';

const leave = (choice: CloseChoice) =>
  choice === 'tray' ? desktop.windowControl?.hideToTray() : desktop.windowControl?.quit();

/** Handles the main window's close request with the remembered choice or a dialog; returns the dialog. */
export function useCloseFlow(): ReactNode {
  const [asking, setAsking] = useState(false);

  useEffect(
    () =>
      desktop.windowControl?.onCloseRequested(() => {
        // Null or an unknown stored value counts as no choice and leads to the question.
        const choice = localStorage.getItem(CLOSE_BEHAVIOR);
        if (choice === 'tray' || choice === 'quit') leave(choice);
        else setAsking(true);
      }),
    [],
  );

  const confirm = async (choice: CloseChoice, remember: boolean) => {
    if (remember) {
      try {
        localStorage.setItem(CLOSE_BEHAVIOR, choice);
        await desktop.system?.set({ minimizeToTray: choice === 'tray' });
      } catch {
        // Returning here leaves the dialog open and the window running, so the user can try again
        // or clear the checkbox.
        toast('error', '保存失败');
        return;
      }
    }
    setAsking(false);
    leave(choice);
  };

  return <CloseBehaviorDialog open={asking} onClose={() => setAsking(false)} onConfirm={confirm} />;
}
