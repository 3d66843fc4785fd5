/*
 * Decides whether the viewer is a visitor, from the user's own university or, without one, from
 * the route, and renders nothing for anyone else. The button joins the user's own university
 * through the service and opens the guild named in the answer; a user without a university goes to
 * the discover page instead.
 */
import { useBusy } from '../../kit/controls/behaviour/busy.ts';
import { Button } from '../../kit/controls/button.tsx';
import { useRoute, useRouter } from '../../kit/router.ts';
import { companionPost } from '../../service/companion/companion.ts';
import { guildPath } from '../../service/guild/channel-path.ts';
import type { Guild } from '../../service/guild/guild.ts';
import { refreshMembership } from '../../service/guild/guild-queries.ts';
import type { CurrentUser } from '../../service/session/current-user.ts';
import { withToast } from '../../service/window/with-toast.ts';

/** The banner above another school's community, with a link back to the user's own. */
export function UniversityVisitorBanner({ guild, user }: { guild?: Guild; user?: CurrentUser }) {
  const router = useRouter();
  const { university_visitor, university_name } = useRoute().values;
  const own = user?.university_id;
  // Ids are compared as strings, so 12 and "12" count as the same school. The route value matters
  // only when the user has no university.
  const isVisitor = own ? String(own) !== String(guild?.university_id) : university_visitor === '1';

  const [returnToMySchool, returningToSchool] = useBusy(async () => {
    if (!own) return router.push('/discover?tab=university-community');
    await withToast({ failed: '返回本校失败，请稍后重试' }, async () => {
      const path = `/api/universities/${encodeURIComponent(own)}/join`;
      // Object() turns a null answer into an empty object, so a missing guild reaches the error
      // below instead of failing in the destructuring.
      const { guild_id } = Object(await companionPost(path, {}));
      if (!guild_id) throw new Error('本校暂未开通高校服务器');
      void refreshMembership();
      await router.push(guildPath(guild_id));
    });
  });

  // Must stay below the hooks, which have to run on every render.
  if (!guild?.university_id || !isVisitor) return null;
  return (
    <section
      aria-label="访客"
      className="flex shrink-0 items-center gap-3 border-line border-b bg-raised px-5 py-2.5 beside-badge:pr-46"
    >
      <p className="min-w-0 grow text-muted">
        你正在以访客身份访问{university_name || guild.name || '该高校'}社区，无法领取本校专属福利。
      </p>
      <Button size="s" busy={returningToSchool} onClick={returnToMySchool}>
        {returningToSchool ? '正在返回…' : '返回我的学校'}
      </Button>
    </section>
  );
}
