/*
 * Shows the rail's add button and the three dialogs behind it: a chooser that leads to a form for
 * creating a guild or to one for joining. A single state value says which dialog is open, and the
 * dialogs' callbacks move it from one to the next. After a join the membership is refreshed with
 * the id of the guild in the route, or an empty string outside a guild.
 */
import { useState } from 'react';
import { PlusIcon } from '../kit/icons.ts';
import { onDemand } from '../kit/on-demand.tsx';
import { useRoute } from '../kit/router.ts';
import { refreshMembership } from '../service/guild/guild-queries.ts';
import { RailEntry } from './rail-entry.tsx';

const GuildActionChooser = onDemand(async () => (await import('./guild-action-chooser.tsx')).GuildActionChooser);
const CreateGuildModal = onDemand(async () => (await import('./create-guild-modal.tsx')).CreateGuildModal);
const JoinGuildModal = onDemand(async () => (await import('./join-guild-modal.tsx')).JoinGuildModal);

/** Creates a guild or joins one. The forms keep what was typed as long as the window lives. */
export function RailAdd({ onCreated }: { onCreated: (guildId: string) => void }) {
  // One value for all three, so two dialogs can't be open at once; undefined means none.
  const [open, setOpen] = useState<'chooser' | 'create' | 'join'>();
  /** It may be the one that was joined. */
  const { guildId: openGuild = '' } = useRoute().values;
  const close = () => setOpen(undefined);
  const back = () => setOpen('chooser');
  return (
    <>
      <RailEntry label="添加服务器" onClick={back}>
        <PlusIcon className="text-accent" />
      </RailEntry>
      <GuildActionChooser
        open={open === 'chooser'}
        onClose={close}
        onCreateGuild={() => setOpen('create')}
        onJoinGuild={() => setOpen('join')}
      />
      <CreateGuildModal open={open === 'create'} onClose={close} onBack={back} onCreated={onCreated} />
      <JoinGuildModal
        open={open === 'join'}
        onClose={close}
        onBack={back}
        onSuccess={() => refreshMembership(openGuild)}
      />
    </>
  );
}
