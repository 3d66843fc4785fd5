import type { ReactNode } from 'react';
import { Dialog } from '../../kit/layers/dialog.tsx';

export interface CompanionDialogProps {
  title: string;
  onClose: () => void;
  children: ReactNode;
  /** Further controls in the title bar. */
  headerContent?: ReactNode;
  /** The wide layout of a person's profile. */
  profile?: boolean;
  variant?: 'default' | 'order' | 'dashboard' | 'bounty' | 'orders' | 'join';
  /** A bounty's dialog fades out. */
  closing?: boolean;
  className?: string;
}

export function CompanionDialog({ title, onClose, children }: CompanionDialogProps) {
  return (
    <Dialog open title={title} onClose={onClose}>
      {children}
    </Dialog>
  );
}
