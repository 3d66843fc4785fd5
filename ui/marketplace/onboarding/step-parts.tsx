/** Components shared by all steps of the wizard. */
import type { ReactNode } from 'react';
import { Button, type ButtonProps } from '../../kit/controls/button.tsx';
import { Chips } from '../../kit/controls/chips.tsx';
import { ArrowRightIcon } from '../../kit/display/icons.ts';
import { serviceGameName } from '../../service/companion/service-games.ts';
import { ServiceGameIcon } from '../parts/service-game-icon.tsx';
import { isFilled, type OnboardingForms } from './application.ts';

interface StepBodyProps {
  children: ReactNode;
  /** Stays visible below the scrolling content. */
  pinned?: ReactNode;
  footer: ReactNode;
}

/** Each step mounts its own body, so that it starts scrolled to the top. */
export function StepBody({ children, pinned, footer }: StepBodyProps) {
  return (
    <>
      <div className="grid min-h-0 grow grid-cols-1 content-start gap-5 overflow-y-auto px-8 pt-1 pb-6">{children}</div>
      {pinned && <div className="grid gap-2 border-t border-line px-8 py-2.5">{pinned}</div>}
      <footer className="flex h-17 shrink-0 items-center justify-between gap-4 border-t border-line px-8 text-note text-muted">
        {footer}
      </footer>
    </>
  );
}

interface OnboardingFieldProps {
  title: string;
  hint?: string;
  required?: boolean;
  children: ReactNode;
}

export function OnboardingField({ title, hint, required, children }: OnboardingFieldProps) {
  return (
    <section className="grid grid-cols-1 content-start gap-2">
      <header className="flex items-baseline gap-1">
        <h4 className="font-semibold">{title}</h4>
        {required && (
          <span role="img" aria-label="必填" className="text-danger-text">
            *
          </span>
        )}
        <span className="ml-auto text-hint text-faint">{hint}</span>
      </header>
      {children}
    </section>
  );
}

/** Ignores the second click of a double click, as the next step's buttons appear in the same position. */
export function OnboardingButton({ secondary, children, ...button }: ButtonProps & { secondary?: boolean }) {
  return (
    <Button {...button} look={secondary ? 'plain' : 'primary'} ignoreDoubleClick>
      {children}
      {!secondary && <ArrowRightIcon />}
    </Button>
  );
}

export function TextButton(button: ButtonProps) {
  return <Button {...button} look="ghost" size="s" className="w-fit px-2 text-accent" />;
}

interface GameTabsProps {
  state: OnboardingForms;
  /** Marks the games whose rank or introduction is missing. */
  marksUnfilled?: boolean;
  onChoose: (id: string) => void;
  /** Describes what is being edited. */
  children: ReactNode;
}

export function GameTabs({ state: { games, forms, edited }, marksUnfilled, onChoose, children }: GameTabsProps) {
  const chips = games.map((id) => {
    const form = forms.get(id);
    const label = (
      <>
        <ServiceGameIcon game={id} named={false} className="size-4.5" />
        {serviceGameName(id)}
        {marksUnfilled && form && !isFilled(form) && <span className="text-hint font-normal opacity-75">待填写</span>}
      </>
    );
    return { value: id, label };
  });
  return (
    <div className="grid gap-2">
      <Chips label="按游戏编辑服务资料" chips={chips} value={edited} onChange={onChoose} />
      <p className="text-hint text-faint">{children}</p>
    </div>
  );
}
