/*
 * Renders a centred result card from its props alone: a round mark coloured by the tone, a
 * heading, a text that screen readers announce as a status, rows of facts and one button that
 * closes it. It keeps no state, and the caller supplies all wording but the button's label.
 */
import type { ReactNode } from 'react';
import { Button } from '../../kit/controls/button.tsx';
import { Facts } from '../parts/facts.tsx';

/**
 * The `tone` prop takes its type from these keys, so an entry added here is accepted there too.
 */
const tones = {
  success: 'bg-success/15 text-success',
  warning: 'bg-warning/15 text-warning',
  danger: 'bg-danger/15 text-danger-text',
};

interface ApplicationOutcomeProps {
  tone: keyof typeof tones;
  mark: ReactNode;
  heading: string;
  text: string;
  facts: [name: string, value: ReactNode][];
  onClose: () => void;
}

/** The status of a companion application; fills its dialog. */
export function ApplicationOutcome({ tone, mark, heading, text, facts, onClose }: ApplicationOutcomeProps) {
  return (
    <div className="m-auto grid w-120 grid-cols-1 justify-items-center p-6 text-center">
      <span className={`grid size-16 place-items-center rounded-full [&>svg]:size-8 ${tones[tone]}`}>{mark}</span>
      <h3 className="mt-5 text-hero font-bold">{heading}</h3>
      <p role="status" className="mt-2 text-muted">
        {text}
      </p>
      <Facts rows={facts} className="my-7 w-full gap-y-3 rounded-m bg-raised p-5 text-left" />
      <Button look="primary" ignoreDoubleClick onClick={onClose}>
        返回陪玩服务
      </Button>
    </div>
  );
}
