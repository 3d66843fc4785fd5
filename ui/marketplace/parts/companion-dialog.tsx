import type { ReactNode } from 'react';
import { classes } from '../../kit/classes.ts';
import { CloseButton } from '../../kit/controls/close-button.tsx';
import { DialogShell } from '../../kit/layers/dialog-shell.tsx';
import { DialogTitleBar } from '../../kit/layers/dialog-title-bar.tsx';

const PADDED = 'p-6';
/** For content that arranges and scrolls its own columns. */
const BARE = 'flex flex-col';

const layouts = {
  default: { frame: 'w-140', body: PADDED },
  order: { frame: 'w-190', body: PADDED },
  orders: { frame: 'h-190 w-210', body: PADDED },
  bounty: { frame: 'w-225', body: PADDED },
  dashboard: { frame: 'h-200 w-270', body: BARE },
  join: { frame: 'h-190 w-245', body: BARE },
  profile: { frame: 'h-195 w-270', body: BARE },
};

export const BOUNTY_FADE_MS = 200;

export interface CompanionDialogProps {
  title: string;
  onClose: () => void;
  children: ReactNode;
  /** Further controls in the title bar. */
  headerContent?: ReactNode;
  /** The wide layout of a person's profile. */
  profile?: boolean;
  variant?: Exclude<keyof typeof layouts, 'profile'>;
  /** A bounty's dialog fades out. */
  closing?: boolean;
  className?: string;
}

/**
 * The frame of every marketplace dialog. It has the page's colour, so that a view looks the same in a dialog or page.
 */
export function CompanionDialog({
  title,
  onClose,
  children,
  headerContent,
  profile,
  variant = 'default',
  closing,
  className,
}: CompanionDialogProps) {
  const { frame, body } = layouts[profile ? 'profile' : variant];
  const fades = variant === 'bounty';
  return (
    <DialogShell
      label={title}
      onClose={onClose}
      open={!(fades && closing)}
      fadeMs={fades ? BOUNTY_FADE_MS : undefined}
      className={classes(`bg-page ${frame}`, className)}
    >
      <DialogTitleBar title={title}>
        {headerContent}
        <CloseButton label="关闭弹窗" onClick={onClose} />
      </DialogTitleBar>
      <div className={`min-h-0 grow overflow-y-auto ${body}`}>{children}</div>
    </DialogShell>
  );
}
