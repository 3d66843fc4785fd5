/*
 * Places a switch beside its title and description; the title also names the switch unless `label`
 * is passed.
 */
import { SettingRow } from './setting-row.tsx';
import { Switch, type SwitchProps } from './switch.tsx';

export function SwitchRow({ title, description, ...toggle }: SwitchProps & { title: string; description?: string }) {
  return (
    <SettingRow title={title} description={description}>
      <Switch label={title} {...toggle} />
    </SettingRow>
  );
}
