/*
 * Renders the dialog that asks whether to create a guild or join one. It keeps no state: both rows
 * call a callback of the parent, which decides what opens next.
 */
import type { ReactNode } from 'react';
import { ChevronRightIcon } from '../../kit/display/icons.ts';
import { Picture } from '../../kit/display/picture.tsx';
import { Dialog } from '../../kit/layers/dialog.tsx';

interface GuildActionChooserProps {
  open: boolean;
  onClose: () => void;
  onCreateGuild: () => void;
  onJoinGuild: () => void;
}

/**
 * Choosing a row doesn't call onClose, so this dialog stays until the parent changes `open`.
 */
export function GuildActionChooser({ open, onClose, onCreateGuild, onJoinGuild }: GuildActionChooserProps) {
  return (
    <Dialog
      open={open}
      onClose={onClose}
      title="创建/加入服务器"
      subtitle="创建自己的开黑空间，或通过邀请加入朋友的服务器"
    >
      <div className="grid gap-3">
        <Choice
          icon="/images/home/iconCreateChannel.svg"
          title="创建服务器"
          hint="自定义头像、名称和简介，搭建自己的开黑空间"
          onClick={onCreateGuild}
        />
        <Choice
          icon="/images/home/iconJoinChannel.svg"
          title="加入服务器"
          hint="输入邀请链接或服务器 ID，快速加入好友的社区"
          onClick={onJoinGuild}
        />
      </div>
    </Dialog>
  );
}

interface ChoiceProps {
  icon: string;
  title: ReactNode;
  hint: ReactNode;
  onClick: () => void;
}

/**
 * The whole row is one button, so a click on the icon, title or hint counts alike. The middle
 * column may shrink, which lets long hints wrap instead of pushing the arrow out.
 */
const Choice = ({ icon, title, hint, onClick }: ChoiceProps) => (
  <button
    type="button"
    onClick={onClick}
    className="flex items-center gap-4 rounded-m bg-panel p-4 text-left transition hover:bg-hover"
  >
    <span className="grid size-12 shrink-0 place-items-center rounded-m bg-accent-soft">
      <Picture src={icon} />
    </span>
    <span className="min-w-0 grow">
      <span className="block text-lead font-semibold">{title}</span>
      <span className="block text-note text-muted">{hint}</span>
    </span>
    <ChevronRightIcon className="text-faint" />
  </button>
);
