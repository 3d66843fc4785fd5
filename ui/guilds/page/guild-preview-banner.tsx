import { useState } from 'react';
import { Button } from '../../kit/controls/button.tsx';
import { useTimeout } from '../../kit/hooks/use-timeout.ts';
import { useLeaving } from '../../kit/layers/leaving.ts';
import { useRouter } from '../../kit/router.ts';
import { joinGuild } from '../../service/guild/join-guild.ts';
import { withToast } from '../../service/window/with-toast.ts';

/** The banner that non-members see above a guild. */
export function GuildPreviewBanner({ guildId, open }: { guildId: string; open: boolean }) {
  const router = useRouter();
  // A short delay keeps the banner from flashing for members while the page opens.
  const [settled, setSettled] = useState(false);
  useTimeout(() => setSettled(true), 200);

  const joinGuildFromPreview = () =>
    withToast({ done: '加入服务器成功', failed: '加入服务器失败' }, () => joinGuild(guildId));

  return useLeaving(open && settled ? [{ id: 'banner' }] : [], 200).map(({ item, leaving }) => (
    <section
      key={item.id}
      aria-label="预览模式"
      inert={leaving}
      className={`flex h-14 shrink-0 items-center gap-3 bg-accent-soft px-5 transition-[margin] duration-200 starting:-mt-14 beside-badge:pr-46 ${leaving ? '-mt-14' : ''}`}
    >
      <h2 className="font-semibold text-accent">预览模式</h2>
      <p className="min-w-0 grow truncate text-muted">你正在预览服务器，加入这里并开始聊天吧！</p>
      <Button size="s" onClick={() => router.push('/discover')}>
        返回
      </Button>
      <Button size="s" look="primary" onClick={joinGuildFromPreview}>
        加入
      </Button>
    </section>
  ));
}
