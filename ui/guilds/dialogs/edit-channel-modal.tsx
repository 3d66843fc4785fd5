/*
 * Edits a channel's basic details on one tab and its permissions on another. The basic form
 * collects edits on top of the current channel and passes the result to onConfirm, leaving the
 * request and the closing to the caller. The permission editor works apart from that form and
 * reports through onPermissionsSaved. Both tabs stay mounted while a channel is given, and
 * switching just hides one of them.
 */
import { useState } from 'react';
import { Button } from '../../kit/controls/button.tsx';
import { Row } from '../../kit/controls/row.tsx';
import { Dialog } from '../../kit/layers/dialog.tsx';
import { resetOnOpen } from '../../kit/layers/opening.tsx';
import { onDemand } from '../../kit/on-demand.tsx';
import { ChannelKind } from '../../service/guild/guild.ts';
import type { SidebarChannel } from '../channel-tree.ts';
import { DescriptionField, NameField, QualityField } from './channel-fields.tsx';

/**
 * The editor's module is fetched with a dynamic import, apart from the code of this dialog.
 */
const ChannelPermissionEditor = onDemand(
  async () => (await import('../server-settings/overrides/channel-permission-editor.tsx')).ChannelPermissionEditor,
);

/**
 * What the form hands over on submit. The name is known to contain more than whitespace, but the
 * receiver has to trim it.
 */
interface ChannelEditRequest {
  channelId: string;
  /** Untrimmed, like the topic. */
  name: string;
  topic: string;
  /** The bitrate in kbps as a string, for voice channels only. */
  quality?: string;
}

interface EditChannelModalProps {
  open: boolean;
  onClose: () => void;
  /**
   * Without a channel the dialog is shut. If it disappears while the dialog is open, for instance
   * because it was deleted, the dialog closes too.
   */
  channel?: SidebarChannel;
  guildId: string;
  isSubmitting?: boolean;
  /** The caller closes the dialog. */
  onConfirm: (request: ChannelEditRequest) => void;
  onPermissionsSaved: () => void;
}

export const EditChannelModal = resetOnOpen(
  ({ open, onClose, channel, guildId, isSubmitting = false, onConfirm, onPermissionsSaved }: EditChannelModalProps) => {
    const [tab, setTab] = useState<'basic' | 'permissions'>('basic');
    // Only the edits are kept in state: what was left alone follows the channel, which another manager may change.
    const [edits, setEdits] = useState<Partial<ChannelEditRequest>>({});
    // Merges into the latest state, so changing the topic keeps an earlier edit of the name.
    const edit = (changed: typeof edits) => setEdits((now) => ({ ...now, ...changed }));
    // The defaults apply to undefined alone. A name that the user emptied stays '' instead of
    // jumping back to the channel's name, and the confirm button is disabled for it.
    const { name = channel?.name ?? '', topic = channel?.topic ?? '' } = edits;
    // An edit comes first, then the channel's rate, then 64. The number is made a string to match
    // the options: 192 becomes '192'.
    const quality = edits.quality ?? String(channel?.audioQuality ?? 64);
    // Follows the channel's own type, which can't be changed here. It decides whether the quality
    // field is shown and whether the request has a quality at all.
    const isVoice = channel?.type === ChannelKind.voice;

    return (
      <Dialog
        open={open && channel !== undefined}
        onClose={onClose}
        title="编辑频道"
        subtitle={`#${channel?.name}`}
        width={760}
        height={560}
      >
        {channel && (
          <div className="flex h-full gap-5">
            <div className="grid w-32 shrink-0 content-start gap-0.5 border-line border-r pr-4">
              <Row on={tab === 'basic'} onClick={() => setTab('basic')}>
                基本信息
              </Row>
              <Row on={tab === 'permissions'} onClick={() => setTab('permissions')}>
                权限
              </Row>
            </div>
            <form
              hidden={tab !== 'basic'}
              className="flex min-w-0 grow flex-col gap-4"
              onSubmit={(event) => {
                // Without this the browser would submit the form itself and reload the page.
                event.preventDefault();
                // The form can also be submitted with the Enter key, so a running save is checked
                // for here and not left to the button. For other than voice channels, spreading
                // false adds nothing, and the request has no quality key.
                if (!isSubmitting) onConfirm({ channelId: channel.id, name, topic, ...(isVoice && { quality }) });
              }}
            >
              <NameField
                label="频道名称"
                placeholder="请输入频道名称"
                value={name}
                onChange={(typed) => edit({ name: typed })}
              />
              <DescriptionField
                label="频道说明"
                placeholder="请输入频道说明"
                maxLength={200}
                value={topic}
                onChange={(typed) => edit({ topic: typed })}
              />
              {isVoice && <QualityField value={quality} onChange={(chosen) => edit({ quality: chosen })} />}
              <footer className="mt-auto flex justify-end gap-2.5">
                <Button onClick={onClose}>取消</Button>
                <Button look="primary" type="submit" busy={isSubmitting} disabled={!name.trim()}>
                  {isSubmitting ? '保存中...' : '确认'}
                </Button>
              </footer>
            </form>
            <div hidden={tab !== 'permissions'} className="min-w-0 grow">
              <ChannelPermissionEditor
                open={tab === 'permissions'}
                guildId={guildId}
                channelId={channel.id}
                channelType={channel.type}
                hasPassword={channel.hasPassword}
                onSaved={onPermissionsSaved}
              />
            </div>
          </div>
        )}
      </Dialog>
    );
  },
);
