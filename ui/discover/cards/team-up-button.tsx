import { Button } from '../../kit/controls/button.tsx';
import { ArrowRightIcon } from '../../kit/display/icons.ts';

/** Shown on the cover of a `ClickableCard`, which handles its click. */
export function TeamUpButton({ guildName }: { guildName: string }) {
  return (
    <Button
      size="s"
      aria-label={`进入 ${guildName}`}
      className="gap-0.5 bg-current/15 pr-1.5 pl-2.5 text-hint text-inherit group-hover:bg-accent group-hover:text-on-accent"
    >
      立即组队
      <ArrowRightIcon className="size-3.5" />
    </Button>
  );
}
