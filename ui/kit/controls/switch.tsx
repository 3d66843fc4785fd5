import { useBusy } from './behaviour/busy.ts';

export interface SwitchProps {
  checked: boolean;
  /** Further presses are ignored while the returned promise is pending. */
  onChange: (checked: boolean) => unknown;
  /** The accessible name, when there is no visible label. */
  label?: string;
  disabled?: boolean;
}

/** `<Switch label="开机自启动" checked={autoStart} onChange={setAutoStart} />` */
export function Switch({ checked, onChange, label, disabled }: SwitchProps) {
  const [change, busy] = useBusy(onChange);
  return (
    <button
      type="button"
      role="switch"
      aria-checked={checked}
      aria-label={label}
      aria-busy={busy || undefined}
      disabled={disabled}
      onClick={() => change(!checked)}
      className="group relative h-5.5 w-10 shrink-0 rounded-full bg-white/14 transition-colors before:absolute before:inset-x-0 before:-inset-y-px aria-checked:bg-accent aria-busy:opacity-60 disabled:opacity-45"
    >
      <span className="absolute top-0.75 left-0.75 size-4 rounded-full bg-white transition-transform duration-150 group-aria-checked:translate-x-4.5 forced-colors:bg-[ButtonText] forced-colors:group-aria-checked:bg-[Highlight]" />
    </button>
  );
}
