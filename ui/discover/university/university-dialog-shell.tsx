import type { ReactNode } from 'react';
import { IconButton } from '../../kit/controls/icon-button.tsx';
import { Picture } from '../../kit/display/picture.tsx';
import { DialogShell } from '../../kit/layers/dialog-shell.tsx';

interface UniversityDialogShellProps {
  title: string;
  /** Shown before the title. */
  icon?: ReactNode;
  width: number;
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
      <header className="flex h-16 shrink-0 items-center gap-2.5 border-white/6 border-b pr-4 pl-7">
        {icon}
        <h2 className="grow text-title font-semibold">{title}</h2>
        <DialogCloseButton onClose={shell.onClose} />
      </header>
      <div className="flex min-h-0 grow flex-col overflow-y-auto p-7 pt-6">{children}</div>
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
