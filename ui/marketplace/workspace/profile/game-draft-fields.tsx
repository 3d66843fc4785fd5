/*
 * Edits one game's draft: its service tags, hourly price and skill description. The draft belongs
 * to the parent, and each change goes up through `onEdit` as just the fields that changed; only
 * the tag error is kept here. Tags are stored as one comma-separated string, which is split for
 * display and joined again on every addition or removal. The half-typed tag is part of the draft
 * too, so it survives a switch to another game.
 */
import { useState } from 'react';
import { Button } from '../../../kit/controls/button.tsx';
import { Field } from '../../../kit/controls/field.tsx';
import { TextArea } from '../../../kit/controls/text-area.tsx';
import { PlusIcon } from '../../../kit/display/icons.ts';
import { serviceOptions } from '../../../service/companion/game-profiles.ts';
import { RemovableTag } from '../../parts/removable-tag.tsx';
import { PRICE_INPUT } from '../../parts/yuan.ts';
import { type GameDraft, withTypedTag } from './profile-draft.ts';

interface GameDraftFieldsProps {
  draft: GameDraft;
  disabled: boolean;
  /**
   * Gets only the changed fields, so the parent must merge them into the draft and not replace it.
   */
  onEdit: (change: Partial<GameDraft>) => void;
}

/** One game's tags, price and skills; pass the game as the `key`. */
export function GameDraftFields({ draft, disabled, onEdit }: GameDraftFieldsProps) {
  // Being local, it disappears when the `key` changes, so one game's tag error never shows beside
  // another game.
  const [tagError, setTagError] = useState('');
  // The Set removes repeated tags, which would otherwise give React duplicate keys. Removing a tag
  // writes this list back, so repeats leave the stored string at that point.
  const tags = [...new Set(serviceOptions(draft.service_type))];
  // Runs from the button and from Enter. Enter is ignored while `isComposing` is set, since it
  // then confirms the input method's text, as when typing Chinese, and would add an unfinished
  // tag.
  const addTag = () => {
    const result = withTypedTag(draft);
    // Leaves the draft alone, so the typed text stays in the box to be corrected.
    if ('error' in result) return setTagError(result.error);
    setTagError('');
    // Adds the tag and empties the box in a single edit. With the tags A and B and " C " typed,
    // `service_type` becomes "A,B,C" and `tagText` an empty string.
    onEdit({ ...result, tagText: '' });
  };
  const removeTag = (tag: string) => {
    setTagError('');
    // Removing the last tag gives an empty string. That is allowed while editing, but
    // `editedProfile` refuses to save a game without tags.
    onEdit({ service_type: tags.filter((other) => other !== tag).join(',') });
  };
  return (
    <div className="mt-1 grid grid-cols-1 gap-4 border-t border-line pt-4">
      <fieldset aria-label="当前游戏服务标签" disabled={disabled} className="min-w-0 contain-layout">
        <p className="mb-1.5 text-note text-muted">服务方向</p>
        <div className="flex flex-wrap items-start gap-2 [&>span]:h-10">
          {tags.map((tag) => (
            <RemovableTag key={tag} remove={{ label: `删除标签：${tag}`, onClick: () => removeTag(tag) }}>
              {tag}
            </RemovableTag>
          ))}
          <Field
            aria-label="自定义服务标签"
            placeholder="输入自定义标签"
            maxLength={50}
            error={tagError}
            value={draft.tagText}
            onChange={(tagText) => onEdit({ tagText })}
            onKeyDown={({ key, nativeEvent }) => key === 'Enter' && !nativeEvent.isComposing && addTag()}
            className="w-56"
          />
          <Button look="ghost" aria-label="添加服务标签" onClick={addTag} className="h-10 px-3 text-note">
            <PlusIcon className="size-4" />
            添加标签
          </Button>
        </div>
      </fieldset>
      <fieldset
        aria-label="价格与技能介绍"
        disabled={disabled}
        className="grid grid-cols-[200px_minmax(0,1fr)] gap-4 contain-layout"
      >
        <Field
          label="小时价格（元）"
          {...PRICE_INPUT}
          value={draft.priceText}
          onChange={(priceText) => onEdit({ priceText })}
        />
        <TextArea
          label="技能介绍"
          placeholder="介绍你的游戏技能与服务特色"
          rows={2}
          maxLength={500}
          value={draft.description}
          onChange={(description) => onEdit({ description })}
        />
      </fieldset>
    </div>
  );
}
