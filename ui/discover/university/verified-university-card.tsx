/*
 * Shows a verified user the entry to their university's community. `university` and `known`
 * together give three cases: open, closed, and not known yet while the directory is loading. These
 * decide the logo, the figures, the hint and the button, which either joins the community or
 * applies for one. The card keeps no state and leaves both actions to its parent.
 */
import { Button } from '../../kit/controls/button.tsx';
import { ShieldCheckIcon } from '../../kit/display/icons.ts';
import { Picture } from '../../kit/display/picture.tsx';
import { Tag } from '../../kit/display/tag.tsx';
import { FadeInImage } from './fade-in-image.tsx';
import { isOpen, recruitingStatus, type University } from './university.ts';

const FACES = [
  '/images/home/imgEllipse111342.png',
  '/images/home/imgEllipse111344.png',
  '/images/home/imgEllipse111347.png',
];

interface VerifiedUniversityCardProps {
  /**
   * May be empty, in which case the heading falls back to a general title.
   */
  displayName: string;
  /** The user's university, when the directory has it. */
  university?: University;
  /** False while the directory hasn't loaded: the card then doesn't claim that the community is closed. */
  known: boolean;
  /**
   * Called only with an open university, so its `guildId` is set.
   */
  onJoin: (university: University) => void;
  /**
   * Called when the directory has loaded but the university is absent from it or has no community.
   */
  onApply: () => void;
}

export function VerifiedUniversityCard({
  displayName,
  university,
  known,
  onJoin,
  onApply,
}: VerifiedUniversityCardProps) {
  // Holds the university only if it is open. A listed one without a community is thus treated like
  // one that isn't listed.
  const open = university && isOpen(university) ? university : undefined;
  // Not the opposite of `open`: while the directory is loading both are falsy, the logo box stays
  // empty and the button is disabled.
  const closed = known && !open;
  // A dash while nothing is known, so that the card doesn't say '待开通' and then switch to open.
  const missing = known ? '待开通' : '—';
  // For an open university with 120 members and 3 online, the values are '120 人', '校友集结中' and
  // '已开放'. Otherwise the middle one only confirms that the verification has passed. `accent` holds
  // the university itself but serves just as a flag for the colour.
  const figures = [
    { label: '校友数量', value: open ? `${open.members} 人` : missing },
    { label: '招募状态', value: open ? recruitingStatus(open.online) : '认证已通过' },
    { label: '社区状态', value: open ? '已开放' : missing, accent: open },
  ];
  return (
    <section aria-label="已认证高校社区">
      <article
        aria-label="我的高校社区入口"
        className="relative isolate flex w-3/4 gap-6 overflow-hidden rounded-l bg-panel p-7 max-[820px]:w-full"
      >
        <Picture
          src={open?.cover}
          fallback={null}
          className="absolute inset-y-0 right-0 -z-1 h-full w-3/5 object-cover opacity-30 mask-l-from-0%"
        />
        {open ? (
          <FadeInImage src={open.logo} className="size-24 rounded-l" />
        ) : (
          <p className="grid size-24 shrink-0 place-items-center rounded-l bg-raised text-lead font-semibold text-faint">
            {closed && (
              <>
                暂未
                <br />
                开通
              </>
            )}
          </p>
        )}
        <div className="min-w-0 grow">
          <div className="flex items-center gap-3">
            <h2 className="truncate text-hero font-bold">{displayName || '我的高校社区'}</h2>
            <Tag className="h-6 rounded-full px-2 text-hint">
              <span title="学生认证">
                <ShieldCheckIcon className="size-3.5" />
              </span>
              高校身份已认证
            </Tag>
          </div>
          <dl className="mt-4 flex divide-x divide-line">
            {figures.map(({ label, value, accent }) => (
              <div key={label} className="px-7 first:pl-0">
                <dt className="text-hint text-faint">{label}</dt>
                <dd className={`text-lead font-semibold ${accent ? 'text-accent' : ''}`}>{value}</dd>
              </div>
            ))}
          </dl>
          <div className="mt-5 flex items-center gap-4 text-note text-muted">
            <Button
              look="primary"
              ignoreDoubleClick
              disabled={!known}
              onClick={() => (open ? onJoin(open) : onApply())}
            >
              {closed ? '申请开通该校区 ＋' : '进入我的学校 →'}
            </Button>
            {open && (
              <span className="-mr-2 flex -space-x-1.5">
                {FACES.map((face) => (
                  <Picture key={face} src={face} className="size-6 rounded-full ring-2 ring-panel" />
                ))}
              </span>
            )}
            {open && '18 人正在开黑'}
            {closed && '申请通过后，这里将显示本校社区'}
          </div>
        </div>
      </article>
    </section>
  );
}
