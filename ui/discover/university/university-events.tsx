/*
 * Lists the campus events from a fixed table as cards, three to a row or one on narrow windows.
 * Nothing is loaded: both buttons of a card share one handler, which only shows a toast that the
 * event's details are coming soon. The component takes no props, so `memo` spares it the
 * re-renders of its parent.
 */
import { memo } from 'react';
import { Button } from '../../kit/controls/button.tsx';
import { toast } from '../../service/window/toast-store.ts';

/**
 * Titles must differ from each other, as each one is also the React key of its card.
 */
const UNIVERSITY_EVENTS = [
  { title: '全国高校开黑赛报名中', description: '同校组队，参与校园赛季活动', status: '报名进行中' },
  { title: '新校认证送限定头像框', description: '完成学生认证即可领取专属权益', status: '限时福利' },
  { title: '跨校组队赢能量补给', description: '跨校开黑完成任务，领取能量奖励', status: '活动中' },
];

export const UniversityEvents = memo(() => (
  <section aria-label="高校社区运营活动" className="mt-6">
    <h2 className="text-title font-semibold">社区活动</h2>
    <div className="mt-3 grid grid-cols-3 gap-4 max-[820px]:grid-cols-1">
      {UNIVERSITY_EVENTS.map(({ title, description, status }) => {
        // The toast joins the title to the notice, as in `新校认证送限定头像框详情即将开放`.
        const announce = () => toast('info', `${title}详情即将开放`);
        return (
          <article key={title} className="flex items-center gap-2 rounded-m bg-raised px-4 pt-3.5 pb-2.5">
            <div className="min-w-0 grow">
              <h3 className="truncate text-lead font-semibold">{title}</h3>
              <p className="mt-0.5 truncate text-hint text-faint">{description}</p>
              <p className="mt-1.5 flex items-center gap-3 text-hint">
                <span className="text-accent">{status}</span>
                <button type="button" onClick={announce} className="h-6 text-muted hover:text-text">
                  查看详情 ›
                </button>
              </p>
            </div>
            <Button size="s" look="ghost" onClick={announce} className="border border-faint/50">
              查看详情
            </Button>
          </article>
        );
      })}
    </div>
  </section>
));
