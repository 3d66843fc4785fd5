import { useState } from 'react';
import { useUser } from '../../service/session/current-user.ts';
import { Section } from '../parts/section.tsx';
import { AccountDeletion } from './account-deletion.tsx';
import type { PanelState } from './account-row.tsx';
import { PasswordRow } from './password-row.tsx';
import { PhoneRow } from './phone-row.tsx';
import { RealNameRow } from './real-name-row.tsx';
import { useVerificationCodes } from './use-verification-codes.ts';
import { WeChatRow } from './wechat-row.tsx';

type AccountPanel = 'phone' | 'password' | 'idVerify' | 'wechat';

/**
 * Each row sends its own changes at once, and keeps what was typed while its panel is closed. It reads the user again
 * after a failure too: the change may have been carried out.
 */
export function AccountTab() {
  const { data: user } = useUser();
  const codes = useVerificationCodes();
  const [openPanel, setOpenPanel] = useState<AccountPanel>();
  const panel = (name: AccountPanel): PanelState => ({
    open: openPanel === name,
    toggle: () => setOpenPanel(openPanel === name ? undefined : name),
    // A late response must not close a panel that was opened meanwhile.
    close: () => setOpenPanel((now) => (now === name ? undefined : now)),
  });
  const phone = user?.phone || '未绑定';
  return (
    <>
      <Section title="账号设置">
        <PhoneRow phone={phone} codes={codes} panel={panel('phone')} />
        <PasswordRow hasPassword={user?.has_password === true} panel={panel('password')} />
        <RealNameRow verified={user?.real_name_verified === true} panel={panel('idVerify')} />
      </Section>
      <Section title="第三方账号绑定">
        <WeChatRow bound={user?.wechat_bound} phone={phone} codes={codes} panel={panel('wechat')} />
      </Section>
      <Section title="注销账号">
        <AccountDeletion />
      </Section>
    </>
  );
}
