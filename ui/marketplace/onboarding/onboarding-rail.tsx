/*
 * Draws the wizard's side column: the numbered steps with the user's progress, and below them a
 * fixed list of benefits. Progress depends on the `step` prop alone, which turns each step into
 * done, current or ahead; that mark then picks the colours and whether a tick or a number is
 * shown. The table of steps is exported because the wizard's header takes its texts from the same
 * entries.
 */
import { icon } from '../../kit/display/icon.tsx';
import { CalendarIcon, CheckIcon, ShieldCheckIcon } from '../../kit/display/icons.ts';

/**
 * The order is significant: the entry at index i describes step i + 1, both here and in the
 * wizard's header. Reordering or adding entries requires the same change to the steps that the
 * wizard renders.
 */
export const ONBOARDING_STEPS = [
  { name: '实名认证', badge: '信息加密', headline: '先完成实名认证，再开始入驻' },
  { name: '基础资料', badge: '已完成实名认证', headline: '展示你的游戏能力和服务风格' },
  { name: '服务设置', badge: '可随时修改', headline: '设置你的服务方式和接单时间' },
  { name: '提交审核', badge: '提交前预览', headline: '确认资料，提交入驻申请' },
] as const;

/**
 * Each circle consists of two half arcs, since a single SVG arc can't end where it starts. The
 * last stroke, 0.01 long, is the dot in the centre.
 */
const TargetIcon = icon('M3 12a9 9 0 1 0 18 0a9 9 0 1 0-18 0M7.5 12a4.5 4.5 0 1 0 9 0a4.5 4.5 0 1 0-9 0M12 12h.01');

const ONBOARDING_BENEFITS = [
  { Icon: TargetIcon, title: '精准匹配订单', description: '根据游戏、段位和服务方向推荐适合你的订单。' },
  { Icon: ShieldCheckIcon, title: '平台担保结算', description: '订单记录清晰，服务完成后安心结算。' },
  { Icon: CalendarIcon, title: '时间自由安排', description: '自定义接单时段，随时开启或暂停服务。' },
];

const marks = {
  done: 'bg-accent-soft text-accent',
  current: 'bg-accent text-on-accent',
  ahead: 'bg-raised text-faint',
};

/** `step` counts from 1. */
export function OnboardingRail({ step }: { step: number }) {
  return (
    <aside className="flex w-62 shrink-0 flex-col gap-5 overflow-y-auto bg-panel p-6">
      <p className="text-hint font-semibold tracking-widest text-faint">ZOVO COMPANION</p>
      <ol aria-label="入驻流程">
        {ONBOARDING_STEPS.map(({ name }, index) => {
          // `index` counts from 0 and `step` from 1: at step 3, indexes 0 and 1 are done, 2 is
          // current and 3 is ahead.
          const mark = index + 1 < step ? 'done' : index + 1 === step ? 'current' : 'ahead';
          // The line above a step takes its colour from the step it leads to, so the current
          // step's line is already accented. The tick is exposed to screen readers with a label
          // because it replaces the number.
          return (
            <li key={name} aria-current={mark === 'current' ? 'step' : undefined}>
              {index > 0 && (
                <div className={`my-1 ml-3.75 h-4 w-0.5 rounded-full ${mark === 'ahead' ? 'bg-hover' : 'bg-accent'}`} />
              )}
              <div className={`flex items-center gap-3 ${mark === 'current' ? 'font-semibold' : 'text-muted'}`}>
                <span className={`grid size-8 place-items-center rounded-full text-hint font-semibold ${marks[mark]}`}>
                  {mark === 'done' ? (
                    <CheckIcon
                      role="img"
                      aria-hidden={false}
                      aria-label="已完成"
                      strokeWidth={2.5}
                      className="size-4"
                    />
                  ) : (
                    `0${index + 1}`
                  )}
                </span>
                {name}
              </div>
            </li>
          );
        })}
      </ol>
      <section className="mt-auto grid gap-3.5 border-t border-line pt-5">
        <h3 className="text-note text-muted">入驻后你将获得</h3>
        {ONBOARDING_BENEFITS.map(({ Icon, title, description }) => (
          <div key={title} className="flex gap-3">
            <Icon className="text-accent" />
            <p className="text-hint text-faint">
              <b className="block text-note font-medium text-text">{title}</b>
              {description}
            </p>
          </div>
        ))}
      </section>
    </aside>
  );
}
