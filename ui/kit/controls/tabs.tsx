import type { ReactNode } from 'react';
import { classes } from '../classes.ts';
import { stepFocus } from './behaviour/arrow-keys.ts';

export interface TabsProps<Value extends string> {
  tabs: readonly { value: Value; label: ReactNode }[];
  value: Value;
  /** `entered` is true for a click or Enter, also on the current tab, and false when the arrow keys pass by. */
  onChange: (value: Value, entered: boolean) => void;
  /** The tab list's accessible name. */
  label: string;
  size?: 'm' | 'l';
  className?: string;
}

const sizes = { m: 'gap-5 text-body', l: 'gap-6 text-title' };

/** `<Tabs label="登录方式" tabs={[{ value: 'code', label: '验证码登录' }]} value={way} onChange={setWay} />` */
export function Tabs<Value extends string>({ tabs, value, onChange, label, size = 'm', className }: TabsProps<Value>) {
  return (
    <div
      role="tablist"
      aria-label={label}
      onKeyDown={(event) => stepFocus(event, '[role=tab]')?.click()}
      className={classes(`flex ${sizes[size]}`, className)}
    >
      {tabs.map((tab) => (
        <button
          key={tab.value}
          type="button"
          role="tab"
          aria-selected={tab.value === value}
          tabIndex={tab.value === value ? 0 : -1}
          onClick={({ isTrusted }) => onChange(tab.value, isTrusted)}
          className="relative pb-2 text-muted transition-colors after:absolute after:inset-x-0 after:bottom-0 after:h-0.75 after:scale-x-0 after:rounded-full after:bg-accent after:transition-transform hover:text-text aria-selected:font-semibold aria-selected:text-text aria-selected:after:scale-x-100 forced-colors:not-focus-visible:outline-none forced-colors:after:bg-[Highlight]"
        >
          {tab.label}
        </button>
      ))}
    </div>
  );
}
