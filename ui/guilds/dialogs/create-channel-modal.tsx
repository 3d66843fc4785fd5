/*
 * Creates a text, voice or announcement channel. The form's state becomes a request body, and the
 * answer is merged with that body and read as a channel, which goes to the caller in the sidebar's
 * shape. If the dialog was closed during the request, the guild is fetched again instead. The
 * category comes from the caller or from a choice in the form, and the sound quality matters for
 * voice channels alone.
 */
import { useState } from 'react';
import { useBusy } from '../../kit/controls/behaviour/busy.ts';
import { Labelled } from '../../kit/controls/labelled.tsx';
import { Select } from '../../kit/controls/select.tsx';
import { HashIcon, MegaphoneIcon, SpeakerIcon } from '../../kit/display/icons.ts';
import { FormDialog } from '../../kit/layers/form-dialog.tsx';
import { resetOnOpen, useIsOpen } from '../../kit/layers/opening.tsx';
import { ChannelKind, readChannels } from '../../service/guild/guild.ts';
import { refreshGuild } from '../../service/guild/guild-queries.ts';
import { withToast } from '../../service/window/with-toast.ts';
import { NO_CATEGORY, type SidebarChannel, toSidebarChannel } from '../channel-tree.ts';
import { NameField, QualityField } from './channel-fields.tsx';
import { createChannel } from './structure-requests.ts';

interface CreateChannelModalProps {
  open: boolean;
  onClose: () => void;
  guildId: string;
  /** The category to create the channel in; if omitted, the user chooses among `categories`. */
  categoryId?: string;
  categories?: readonly { value: string; label: string }[];
  /** Not called if the response has no id or the dialog was closed meanwhile: the guild is refetched instead. */
  onSuccess: (channel: SidebarChannel) => void;
}

/**
 * The choices in the order shown. The first is also the one selected at the start, through the
 * initial state of type.
 */
const KINDS = [
  { type: ChannelKind.text, label: '文字频道', Icon: HashIcon },
  { type: ChannelKind.voice, label: '语音频道', Icon: SpeakerIcon },
  { type: ChannelKind.announcement, label: '公告频道', Icon: MegaphoneIcon },
];

export const CreateChannelModal = resetOnOpen(
  ({ open, onClose, guildId, categoryId, categories, onSuccess }: CreateChannelModalProps) => {
    const [name, setName] = useState('');
    const [type, setType] = useState<number>(ChannelKind.text);
    const [chosenCategory, setChosenCategory] = useState(NO_CATEGORY);
    // Kept as a string because the Select works with strings. It becomes a number in the request:
    // '64' is sent as 64.
    const [quality, setQuality] = useState('64');
    const isOpen = useIsOpen(open);
    const isVoice = type === ChannelKind.voice;

    const [create, creating] = useBusy(async () => {
      // The caller's category wins over the choice in the form. NO_CATEGORY stands for none and
      // must not reach the service: with no categoryId and the choice untouched, category_id is
      // undefined, whereas a categoryId of '2' is sent as '2'.
      const category = categoryId || chosenCategory;
      // The quality is sent for voice channels only. If the user picks 192 and then switches to a
      // text channel, the state keeps '192' but the body leaves it undefined.
      const body = {
        name: name.trim(),
        type,
        category_id: category === NO_CATEGORY ? undefined : category,
        audio_quality: isVoice ? Number(quality) : undefined,
      };
      // If the request throws, the rest of this function is skipped: the dialog stays open with
      // its input, and neither onSuccess nor the refetch runs.
      await withToast({ failed: '创建频道失败，请稍后重试' }, async () => {
        const answer = await createChannel(guildId, body);
        // The answer is spread over the body, so its fields win and the body fills in those it
        // leaves out. readChannels works on lists, hence the list of one, and the first entry may
        // be missing.
        const [created] = readChannels([{ ...body, ...answer }]);
        // Opening a voice channel joins it, which the user no longer expects after closing the dialog.
        if (created?.id && isOpen()) onSuccess(toSidebarChannel(created));
        else void refreshGuild(guildId);
        // Runs after both branches, so an answer without an id closes the dialog too. The check
        // keeps a late answer from closing a dialog that is no longer open.
        if (isOpen()) onClose();
      });
    });

    return (
      <FormDialog
        open={open}
        onClose={onClose}
        title="创建频道"
        submitText={creating ? '创建中...' : '创建频道'}
        canSubmit={name.trim() !== ''}
        busy={creating}
        onSubmit={create}
      >
        <KindChoice type={type} onChange={setType} />
        <NameField label="频道名称" placeholder="请输入频道名称" value={name} onChange={setName} />
        {!categoryId && categories && (
          <Labelled label="所属分组">
            {(control) => (
              <Select {...control} options={categories} value={chosenCategory} onChange={setChosenCategory} />
            )}
          </Labelled>
        )}
        {isVoice && <QualityField value={quality} onChange={setQuality} />}
      </FormDialog>
    );
  },
);

/**
 * Real radio inputs, hidden visually but still focusable, lie behind the labels. Their shared name
 * makes them one group, so the browser handles the arrow keys. The labels draw the checked and
 * focused states from the inputs through has-* classes.
 */
function KindChoice({ type, onChange }: { type: number; onChange: (type: number) => void }) {
  return (
    <fieldset className="grid grid-cols-3 gap-2">
      <legend className="mb-1.5 text-note text-muted">频道类型</legend>
      {KINDS.map(({ Icon, ...kind }) => (
        <label
          key={kind.type}
          className="relative flex h-11 cursor-pointer items-center justify-center gap-2 rounded-s bg-window text-muted outline outline-line transition-colors hover:text-text has-checked:bg-accent-soft has-checked:text-text has-checked:outline-accent has-focus-visible:outline-2"
        >
          <input
            type="radio"
            name="channel-kind"
            checked={kind.type === type}
            onChange={() => onChange(kind.type)}
            className="peer sr-only"
          />
          <Icon className="size-4.5 peer-checked:text-accent" />
          {kind.label}
        </label>
      ))}
    </fieldset>
  );
}
