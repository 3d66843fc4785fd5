/*
 * Shows the chat panes in a dialog that switches between two sizes. The modal itself keeps only
 * the chosen size; the panes and their state come from a hook that is called in an inner
 * component, inside the dialog. The connection component is rendered beside the dialog, so it
 * stays mounted while the dialog is closed.
 */
import { useLayoutEffect, useState } from 'react';
import { CloseButton } from '../../kit/controls/close-button.tsx';
import { IconButton } from '../../kit/controls/icon-button.tsx';
import { ChatIcon, CollapseIcon, ExpandIcon } from '../../kit/display/icons.ts';
import { DialogShell } from '../../kit/layers/dialog-shell.tsx';
import { ChatConnection, useChatPanes } from './chat-panes.tsx';

export interface MessagesModalProps {
  open: boolean;
  onClose: () => void;
  initialUserId?: string;
}

/**
 * In a window of 1000 by 700 pixels, normal is 880 by 608 and enlarged is 936 by 636.
 */
const SIZES = {
  normal: 'h-[min(640px,100vh-92px)] w-[min(1000px,100vw-120px)]',
  enlarged: 'h-[calc(100vh-64px)] w-[calc(100vw-64px)]',
};

/** The chat window's two panes in a dialog, for pages outside the desktop shell. */
export function MessagesModal({ open, onClose, initialUserId }: MessagesModalProps) {
  // Kept outside the dialog's content, so the chosen size survives closing and reopening.
  const [enlarged, setEnlarged] = useState(false);
  return (
    <>
      <ChatConnection />
      <DialogShell
        open={open}
        onClose={onClose}
        label="消息"
        closeOnEscape={false}
        className={`max-h-none max-w-none bg-rail transition-[scale,width,height] ${enlarged ? SIZES.enlarged : SIZES.normal}`}
      >
        <header className="flex h-12 shrink-0 items-center gap-1 pr-3 pl-5 text-muted">
          <ChatIcon className="mr-1 size-4.5" />
          <h2 className="mr-auto font-medium">消息</h2>
          <IconButton label={enlarged ? '还原' : '放大'} tip={false} onClick={() => setEnlarged(!enlarged)}>
            {enlarged ? <CollapseIcon /> : <ExpandIcon />}
          </IconButton>
          <CloseButton onClick={onClose} />
        </header>
        <Panes initialUserId={initialUserId} />
      </DialogShell>
    </>
  );
}

/** Mounted on each opening, which resets the state. */
function Panes({ initialUserId }: { initialUserId?: string }) {
  const [panes, openWith] = useChatPanes();
  // A layout effect runs before the browser paints, so the given user's chat is requested before
  // the panes are first seen.
  useLayoutEffect(() => {
    if (initialUserId) openWith(initialUserId);
  }, [initialUserId, openWith]);
  return panes;
}
