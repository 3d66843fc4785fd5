/*
 * Draws the name and description inputs that the create and edit dialogs share. Both are
 * controlled: the caller holds the texts, and this component counts them and passes each edit on
 * untrimmed.
 */
import { Field } from '../../kit/controls/field.tsx';
import { RequiredLabel } from '../../kit/controls/labelled.tsx';
import { TextArea } from '../../kit/controls/text-area.tsx';
import { ROOM_NAME_MAX_LENGTH } from './room-title.ts';

/**
 * Feeds both the counter and the input's own limit, so they agree. Both count UTF-16 units, which
 * makes most emoji take two.
 */
const DESCRIPTION_MAX_LENGTH = 200;

interface RoomTextFieldsProps {
  name: string;
  description: string;
  onNameChange: (name: string) => void;
  onDescriptionChange: (description: string) => void;
}

export function RoomTextFields({ name, description, onNameChange, onDescriptionChange }: RoomTextFieldsProps) {
  return (
    <>
      <Field
        label={<RequiredLabel>房间名称</RequiredLabel>}
        aside={`${name.length}/${ROOM_NAME_MAX_LENGTH}`}
        placeholder="请输入房间名称"
        aria-required
        maxLength={ROOM_NAME_MAX_LENGTH}
        value={name}
        onChange={onNameChange}
      />
      <TextArea
        label="房间描述"
        aside={`${description.length}/${DESCRIPTION_MAX_LENGTH}`}
        placeholder="描述房间内容、要求等（选填）"
        rows={4}
        maxLength={DESCRIPTION_MAX_LENGTH}
        value={description}
        onChange={onDescriptionChange}
      />
    </>
  );
}
