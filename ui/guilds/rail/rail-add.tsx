import { useState } from 'react';
import { PlusIcon } from '../../kit/display/icons.ts';
import { onDemand } from '../../kit/on-demand.tsx';
import { RailEntry } from './rail-entry.tsx';

const GuildActionChooser = onDemand(
  async () => (await import('../joining/guild-action-chooser.tsx')).GuildActionChooser,
);
const CreateGuildModal = onDemand(async () => (await import('../joining/create-guild-modal.tsx')).CreateGuildModal);
const JoinGuildModal = onDemand(async () => (await import('../joining/join-guild-modal.tsx')).JoinGuildModal);

/** Creates a guild or joins one. The forms keep what was typed as long as the window lives. */
export function RailAdd({ onCreated }: { onCreated: (guildId: string) => void }) {
  const [open, setOpen] = useState<'chooser' | 'create' | 'join'>();
  // A request that outlives its dialog mustn't close one that was opened since.
  const close = () => setOpen((now) => (now === open ? undefined : now));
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
      <JoinGuildModal open={open === 'join'} onClose={close} onBack={back} />
    </>
  );
}
