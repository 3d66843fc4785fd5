import { PlainView } from '../../kit/display/plain-view.tsx';

export interface ChannelPermissionEditorProps {
  /** Its data is loaded only while it is shown. */
  open: boolean;
  guildId: string;
  channelId: string;
  channelType: number;
  hasPassword: boolean;
  onSaved: () => void;
}

export function ChannelPermissionEditor({ open }: ChannelPermissionEditorProps) {
  return open ? <PlainView title="权限" /> : null;
}
