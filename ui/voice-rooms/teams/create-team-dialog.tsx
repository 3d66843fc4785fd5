/*
 * Shows the form for a new scheduled team, checks it and sends it to the guild. The fields edit
 * one `form` state through `change`; submitting converts that state to a team, validates it and
 * only then calls the service. Success is reported through `onCreated` before the dialog closes,
 * while a failure leaves the form as it was, with a message under the fields.
 */
import { useId, useState } from 'react';
import { useBusy } from '../../kit/controls/behaviour/busy.ts';
import { Button } from '../../kit/controls/button.tsx';
import { Field } from '../../kit/controls/field.tsx';
import { Labelled } from '../../kit/controls/labelled.tsx';
import { Select, type SelectProps } from '../../kit/controls/select.tsx';
import { TextArea } from '../../kit/controls/text-area.tsx';
import { ArrowRightIcon } from '../../kit/display/icons.ts';
import { MessageLine } from '../../kit/display/message-line.tsx';
import { useIsOpen } from '../../kit/layers/opening.tsx';
import { getErrorMessage } from '../../service/client.ts';
import { createScheduledTeam } from '../../service/guild/scheduled-team.ts';
import { useFormError } from '../../service/window/use-late-failure.ts';
import { MAX_PLAYERS, MIN_PLAYERS, playerChoices } from '../room-form/room-games.ts';
import { TeamDialog } from './team-dialog.tsx';
import {
  emptyTeamForm,
  NOTE_MAX_LENGTH,
  SCHEDULED_TEAM_STYLES,
  type ScheduledTeamForm,
  TITLE_MAX_LENGTH,
  toNewScheduledTeam,
  validateScheduledTeam,
} from './team-form.ts';

interface CreateTeamDialogProps {
  guildId: string;
  gameNames: readonly string[];
  /**
   * The game chosen at first. It need not occur in `gameNames`.
   */
  selectedGameName?: string;
  onClose: () => void;
  /**
   * Called after the service has accepted the team, even if the user closed the dialog in the
   * meantime.
   */
  onCreated: () => void;
}

const PAIR = 'grid grid-cols-2 gap-4 max-[701px]:grid-cols-1';
/**
 * Drops duplicates and empty texts, keeping the first occurrence: `['A', '', 'A', 'B']` gives
 * options for A and B. The form appends its current game to the list, so a preselected C that is
 * not in `gameNames` still has an option until another game is picked.
 */
const optionsOf = (texts: readonly string[]) =>
  [...new Set(texts)].filter(Boolean).map((text) => ({ value: text, label: text }));

const Choice = ({ label, ...select }: Pick<SelectProps, 'label' | 'options' | 'value' | 'onChange'>) => (
  <Labelled label={label}>{(control) => <Select {...control} {...select} />}</Labelled>
);

/** Mounted only while open, so every opening starts with an empty form. */
export function CreateTeamDialog({ guildId, gameNames, selectedGameName, onClose, onCreated }: CreateTeamDialogProps) {
  // Ties the submit button to the form, because the button is in the dialog's footer and not
  // inside the form element.
  const formId = useId();
  const isOpen = useIsOpen(true);
  // Runs for the first render only, so later changes of the props don't overwrite what the user
  // has entered. Without a selected game the first name is taken, and without any names the game
  // is empty.
  const [form, setForm] = useState(() => emptyTeamForm(selectedGameName ?? gameNames[0] ?? ''));
  // Merges into the latest state, so two changes before a render don't undo each other.
  const change = (changed: Partial<ScheduledTeamForm>) => setForm((now) => ({ ...now, ...changed }));
  const { error, setError, fail } = useFormError();

  const [submitScheduledTeamForm, submitting] = useBusy(async () => {
    const team = toNewScheduledTeam(form);
    // The start time is measured against the moment of submitting, since a time that was valid
    // when the dialog opened may have passed by now.
    const broken = validateScheduledTeam(team, Date.now());
    // Set before the check below, so a valid retry also removes the message of the previous
    // attempt.
    setError(broken);
    if (broken) return;
    try {
      await createScheduledTeam(guildId, team);
      onCreated();
      // Asked after the request, during which the user may have closed the dialog; `onClose` is
      // then not called a second time.
      if (isOpen()) onClose();
    } catch (failure) {
      fail(getErrorMessage(failure, '创建预约组队失败'));
    }
  });

  return (
    <TeamDialog
      title="发起预约组队"
      description="先约好时间，给同学留个位置。"
      onClose={onClose}
      footnote="发布后可在“我参与的”中查看"
      footer={
        <>
          <Button onClick={onClose}>取消</Button>
          <Button look="primary" type="submit" form={formId} busy={submitting}>
            {submitting ? '正在发布…' : '发布预约'}
            <ArrowRightIcon className="size-4" />
          </Button>
        </>
      }
    >
      <form
        id={formId}
        className="grid grid-cols-1 gap-4"
        onSubmit={(event) => {
          // Keeps the browser from submitting the form itself, which would load a page.
          event.preventDefault();
          submitScheduledTeamForm();
        }}
      >
        <div className={PAIR}>
          <Choice
            label="选择游戏"
            options={optionsOf([...gameNames, form.game])}
            value={form.game}
            onChange={(game) => change({ game })}
          />
          <Field
            label="开局时间"
            aside="未来 7 天内"
            type="datetime-local"
            required
            value={form.start}
            onChange={(start) => change({ start })}
          />
        </div>
        <Field
          label="约局标题"
          placeholder="例如：晚课后轻松开黑，新手也欢迎"
          required
          maxLength={TITLE_MAX_LENGTH}
          value={form.title}
          onChange={(title) => change({ title })}
        />
        <div className={PAIR}>
          <Choice
            label="组队人数"
            options={playerChoices(MIN_PLAYERS, MAX_PLAYERS, ' 人（含自己）')}
            value={String(form.capacity)}
            onChange={(capacity) => change({ capacity: Number(capacity) })}
          />
          <Choice
            label="想怎么玩"
            options={optionsOf(SCHEDULED_TEAM_STYLES)}
            value={form.style}
            onChange={(style) => change({ style })}
          />
        </div>
        <TextArea
          label="补充说明"
          aside={`选填 · ${form.description.length}/${NOTE_MAX_LENGTH}`}
          placeholder="可以写段位要求、玩法、是否开麦……"
          maxLength={NOTE_MAX_LENGTH}
          value={form.description}
          onChange={(description) => change({ description })}
        />
        <MessageLine>{error}</MessageLine>
      </form>
    </TeamDialog>
  );
}
