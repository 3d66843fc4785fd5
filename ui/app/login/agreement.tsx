/*
 * Shows the consent checkbox with links to the two legal texts. The parent holds the checked
 * state; the links go through `openHttpLink`.
 */
import type { MouseEvent } from 'react';
import { Checkbox } from '../../kit/controls/checkbox.tsx';
import { settings } from '../../service/settings.ts';
import { openHttpLink } from '../../service/window/links.ts';

const open = (event: MouseEvent<HTMLAnchorElement>) => {
  // Without this the anchor would also navigate the current window. `currentTarget` is the anchor
  // itself, whatever was clicked inside it.
  event.preventDefault();
  openHttpLink(event.currentTarget.href);
};

export function Agreement({ agreed, onChange }: { agreed: boolean; onChange: (agreed: boolean) => void }) {
  return (
    <p className="mt-auto flex items-center text-note text-faint [&>a]:text-muted [&>a]:hover:text-text">
      <Checkbox className="whitespace-nowrap" checked={agreed} onChange={onChange}>
        我已阅读并同意
      </Checkbox>
      <a href={settings.USER_AGREEMENT_URL} onClick={open}>
        《用户协议》
      </a>
      和
      <a href={settings.PRIVACY_POLICY_URL} onClick={open}>
        《隐私政策》
      </a>
    </p>
  );
}
