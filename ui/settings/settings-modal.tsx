import { PlainDialog } from '../kit/layers/plain-dialog.tsx';

export type SettingsTabKey =
  'profile' | 'account' | 'privacy' | 'games' | 'voice' | 'overlay' | 'notifications' | 'changelog' | 'system' | 'help';

export interface SettingsModalProps {
  open: boolean;
  onClose: () => void;
  defaultTab?: SettingsTabKey;
  /** "fraud" opens the fraud guide of the help tab. */
  helpFocus?: string;
}

export function SettingsModal({ open, onClose }: SettingsModalProps) {
  return open ? <PlainDialog title="设置" onClose={onClose} /> : null;
}
