// The fields that the dialogs of channels and categories share.
import { Field, type FieldProps } from '../../kit/controls/field.tsx';
import { Labelled, RequiredLabel } from '../../kit/controls/labelled.tsx';
import { Select } from '../../kit/controls/select.tsx';
import { CountedTextArea } from '../../kit/controls/text-area.tsx';

interface TextProps extends Pick<FieldProps, 'value' | 'onChange'> {
  label: string;
  placeholder: string;
}

/**
 * The length limit of 50 holds for channels and categories alike. TextProps has no maxLength, so a
 * typed caller can't pass another one.
 */
export function NameField({ label, ...field }: TextProps) {
  return <Field label={<RequiredLabel>{label}</RequiredLabel>} aria-required maxLength={50} autoFocus {...field} />;
}

/**
 * One number feeds both the counter and the input's own limit, so they can't disagree. Categories
 * pass 500, channels 200.
 */
export function DescriptionField({ maxLength, ...area }: TextProps & { maxLength: number }) {
  return <CountedTextArea limit={maxLength} maxLength={maxLength} {...area} />;
}

/**
 * The values are those that SidebarChannel allows for audioQuality, so a channel's current rate is
 * found among the options.
 */
const QUALITIES = [
  { value: '40', label: '流畅', hint: '40 kbps' },
  { value: '64', label: '标准', hint: '64 kbps' },
  { value: '192', label: '高品质', hint: '192 kbps' },
];

/** The value is the bitrate in kbps, as a string. */
export function QualityField(quality: Pick<FieldProps, 'value' | 'onChange'>) {
  // Labelled hands its control props to the function, which spreads them on the Select to connect
  // it with the label.
  return (
    <Labelled label="声音质量">
      {(control) => <Select {...control} {...quality} options={QUALITIES} placeholder="请选择声音质量" />}
    </Labelled>
  );
}
