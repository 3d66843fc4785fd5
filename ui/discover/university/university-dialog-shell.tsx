/*
 * Draws a dialog frame with a title bar, a close button and a body that scrolls by itself. The
 * title is both the visible heading and the dialog's label. The size and `onClose` reach
 * `DialogShell` through the rest props, and `onClose` also goes to the close button, so closing
 * has a single handler.
 */
import type { ReactNode } from 'react';
import { IconButton } from '../../kit/controls/icon-button.tsx';
import { Picture } from '../../kit/display/picture.tsx';
import { DialogShell } from '../../kit/layers/dialog-shell.tsx';
import { DialogTitleBar } from '../../kit/layers/dialog-title-bar.tsx';

interface UniversityDialogShellProps {
  title: string;
  /** Shown before the title. */
  icon?: ReactNode;
  width: number;
  /**
   * A larger height is still capped by the `max-h` class at 48px less than the viewport, and the
   * body then scrolls.
   */
  height?: number;
  onClose: () => void;
  children: ReactNode;
}

/** The frame of the verification's steps and of the application. */
export function UniversityDialogShell({
  title,
  icon = <GraduationCapIcon />,
  children,
  ...shell
}: UniversityDialogShellProps) {
  return (
    <DialogShell {...shell} label={title} backdropClassName="bg-black/75" className="max-h-[calc(100vh-48px)]">
      <DialogTitleBar title={title} icon={icon}>
        <DialogCloseButton onClose={shell.onClose} />
      </DialogTitleBar>
      <div className="flex min-h-0 grow flex-col overflow-y-auto p-6">{children}</div>
    </DialogShell>
  );
}

function GraduationCapIcon() {
  return <Picture src="/images/university/graduation-cap.svg" className="size-6" />;
}

function DialogCloseButton({ onClose }: { onClose: () => void }) {
  return (
    <IconButton label="关闭" tip={false} onClick={onClose}>
      <Picture src="/images/university/dialog-close.svg" className="size-4.5" />
    </IconButton>
  );
}
