/*
 * Shows who may message the user or add them as a friend. The switches edit a form over the shared
 * privacy record, and saving hands only the changed fields to usePrivacySettings.
 */
import { SwitchRow } from '../../kit/controls/switch-row.tsx';
import { MessageLine } from '../../kit/display/message-line.tsx';
import { Section } from '../parts/section.tsx';
import { type SettingsTabProps, useTabForm } from '../use-tab-form.ts';
import { DEFAULT_PRIVACY_SETTINGS, type PrivacySettings, switched, usePrivacySettings } from './privacy-settings.ts';

export function PrivacyTab(tab: SettingsTabProps) {
  const { settings, isFetching, isError, refetch, save } = usePrivacySettings();
  // A record from an earlier fetch may be present while a new one is loading or has failed, so
  // having settings isn't enough to allow edits.
  const loaded = settings !== undefined && !isFetching && !isError;
  const { form, edit, saving } = useTabForm(tab, {
    name: 'privacy',
    baseline: settings ?? DEFAULT_PRIVACY_SETTINGS,
    save(_form, changes) {
      // Until the record is loaded the form may display mere defaults, which must not be saved as
      // the user's choice.
      if (!loaded) throw new Error('隐私设置尚未加载完成');
      return save(changes);
    },
  });
  // One toggle may change several fields: switching on addFriendFriendsOfFriends also switches off
  // addFriendEveryone.
  const row = (name: keyof PrivacySettings, title: string) => (
    <SwitchRow
      title={title}
      checked={form[name]}
      disabled={!loaded || saving}
      onChange={(on) => edit(switched(name, on))}
    />
  );
  return (
    <>
      {isFetching && (
        // Placed in the gap below the heading, so that showing it doesn't shift the switches.
        <p role="status" className="absolute -mt-5 text-hint text-faint">
          正在同步隐私设置...
        </p>
      )}
      {isError && (
        <MessageLine onRetry={refetch} retryText="重新加载" className="mb-5">
          隐私设置加载失败
        </MessageLine>
      )}
      <Section title="私信">{row('allowDirectMessages', '允许非好友成员发送私信')}</Section>
      <Section title="谁可以把你添加为好友">
        {row('addFriendEveryone', '所有人')}
        {row('addFriendFriendsOfFriends', '好友的好友')}
        {row('addFriendChannelMembers', '频道成员')}
      </Section>
    </>
  );
}
