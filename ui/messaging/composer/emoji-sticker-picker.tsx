import { useQuery, useQueryClient } from '@tanstack/react-query';
import { useState } from 'react';
import { IconButton } from '../../kit/controls/icon-button.tsx';
import { Tabs } from '../../kit/controls/tabs.tsx';
import { FailedState } from '../../kit/display/failed-state.tsx';
import { CloseIcon, HeartIcon, PlusIcon } from '../../kit/display/icons.ts';
import { Picture } from '../../kit/display/picture.tsx';
import { Floating, type FloatingProps } from '../../kit/layers/floating.tsx';
import { answerOf } from '../../service/client.ts';
import {
  deleteApiStickersById,
  getApiStickersOptions,
  getApiStickersQueryKey,
  postApiStickers,
} from '../../service/operations/stickers.ts';
import { cdnUrl } from '../../service/pictures/cdn-url.ts';
import { pickImage } from '../../service/pictures/pick-image.ts';
import { uploadStorageFile } from '../../service/pictures/upload.ts';
import { withToast } from '../../service/window/with-toast.ts';
import { emojiGroups } from './emojis.ts';

export interface EmojiStickerPickerProps {
  open: boolean;
  /** The button that opened the picker. */
  anchor?: FloatingProps['anchor'];
  placement?: 'top' | 'bottom';
  onClose: () => void;
  onSelectEmoji: (emoji: string) => void;
  onSelectSticker: (address: string) => void;
}

const STICKERS = '我的表情';

const tabs = [
  ...emojiGroups.map(({ name, emojis: [first] }) => ({
    value: name,
    label: (
      <span role="img" aria-label={name} title={name}>
        {first?.emoji}
      </span>
    ),
  })),
  { value: STICKERS, label: <HeartIcon aria-label={STICKERS} aria-hidden={false} role="img" className="size-5.25" /> },
];

export function EmojiStickerPicker({ open, anchor, placement = 'top', onClose, ...choose }: EmojiStickerPickerProps) {
  const [shown, setShown] = useState(emojiGroups[0]?.name ?? STICKERS);
  if (!open || !anchor) return null;
  const group = emojiGroups.find(({ name }) => name === shown);
  return (
    <Floating
      role="dialog"
      aria-label="表情"
      anchor={anchor}
      onClose={onClose}
      side={placement}
      gap={12}
      className="flex h-90 w-92 flex-col"
    >
      <h2 className="px-3.5 pt-3 pb-1 text-hint text-faint">{shown}</h2>
      <div className="min-h-0 grow overflow-y-auto px-2">
        {group ? (
          <div className="grid grid-cols-9">
            {group.emojis.map(({ emoji, label }) => (
              <button
                key={emoji}
                type="button"
                title={label}
                aria-label={label}
                onClick={() => {
                  choose.onSelectEmoji(emoji);
                  onClose();
                }}
                className="h-9.5 rounded-s text-[24px]/none hover:bg-hover focus-visible:-outline-offset-2"
              >
                {emoji}
              </button>
            ))}
          </div>
        ) : (
          <Stickers
            onSelect={(address) => {
              choose.onSelectSticker(address);
              onClose();
            }}
          />
        )}
      </div>
      <Tabs
        label="表情分类"
        tabs={tabs}
        value={shown}
        onChange={setShown}
        className="justify-between border-t border-line px-3.5 pt-2"
      />
    </Floating>
  );
}

/** The user's stickers, stored by the service. */
function Stickers({ onSelect }: { onSelect: (address: string) => void }) {
  const cache = useQueryClient();
  const { data, isError, refetch } = useQuery(getApiStickersOptions());
  const change = async (work: () => Promise<unknown>, failed: string) => {
    await withToast({ failed }, work);
    await cache.invalidateQueries({ queryKey: getApiStickersQueryKey() });
  };
  const add = async () => {
    const file = await pickImage();
    if (!file) return;
    const { objectKey } = await uploadStorageFile(file, 'sticker');
    await answerOf(postApiStickers({ body: { image_url: objectKey, name: file.name } }));
  };

  if (isError) return <FailedState onRetry={refetch} />;
  return (
    <div className="grid grid-cols-4 gap-1.5">
      <IconButton
        label="添加表情"
        look="filled"
        className="h-20 w-auto"
        onClick={() => change(add, '添加失败，请稍后重试')}
      >
        <PlusIcon />
      </IconButton>
      {data?.data?.map(({ id, image_url, name }) => (
        <div key={id} className="group relative h-20">
          <button
            type="button"
            aria-label={name || '表情'}
            onClick={() => onSelect(cdnUrl(image_url))}
            className="size-full rounded-s p-1 hover:bg-hover"
          >
            <Picture src={cdnUrl(image_url)} className="size-full object-contain" />
          </button>
          <span className="absolute top-0 right-0 opacity-0 group-focus-within:opacity-100 group-hover:opacity-100">
            <IconButton
              label="删除表情"
              tip={false}
              look="filled"
              onClick={() => change(() => answerOf(deleteApiStickersById({ path: { id } })), '删除失败，请稍后重试')}
              size="s"
            >
              <CloseIcon />
            </IconButton>
          </span>
        </div>
      ))}
    </div>
  );
}
