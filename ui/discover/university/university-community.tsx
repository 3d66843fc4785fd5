/*
 * Renders the page of school communities: a header that depends on the user's verification, a
 * searchable directory and the dialogs for verifying and applying. The user record gives the
 * verification state, which decides what the top shows, what a press on a card does and how the
 * directory is divided. Search text and verification state go through `directorySection`, whose
 * result supplies both the heading and the cards. One state value holds the open dialog, so
 * verification and application can't be open together.
 */
import { useQuery } from '@tanstack/react-query';
import { useMemo, useState } from 'react';
import { Button } from '../../kit/controls/button.tsx';
import { SearchBox } from '../../kit/controls/search-box.tsx';
import { EmptyState } from '../../kit/display/empty-state.tsx';
import { FailedState } from '../../kit/display/failed-state.tsx';
import { SchoolIcon } from '../../kit/display/icons.ts';
import { ListEndMarker } from '../../kit/display/list-end-marker.tsx';
import { Picture } from '../../kit/display/picture.tsx';
import { Skeleton } from '../../kit/display/skeleton.tsx';
import { useStable } from '../../kit/hooks/use-stable.ts';
import { onDemand } from '../../kit/on-demand.tsx';
import { listOf, textOf } from '../../kit/record.ts';
import { useRouter } from '../../kit/router.ts';
import { useUser } from '../../service/session/current-user.ts';
import { toast } from '../../service/window/toast-store.ts';
import { COMMUNITY_GRID } from '../cards/featured-community-card.tsx';
import { findUserUniversity, findVerifiedUniversityName, verificationStateOf } from './standing.ts';
import type { VerificationStep } from './student-verification-dialog.tsx';
import { directorySection, sortUniversities, type University } from './university.ts';
import { UniversityBanner } from './university-banner.tsx';
import { UniversityEvents } from './university-events.tsx';
import { UniversityGrid } from './university-grid.tsx';
import { joinUniversityCommunity, universitiesQuery } from './university-requests.ts';
import { UniversityVerificationButton } from './university-verification-button.tsx';
import { VerifiedUniversityCard } from './verified-university-card.tsx';

/**
 * The two dialogs are loaded with dynamic imports when needed. The import of `VerificationStep`
 * above is type-only and is erased, so it doesn't pull the dialog into this module; a normal
 * import would.
 */
const StudentVerificationDialog = onDemand(
  async () => (await import('./student-verification-dialog.tsx')).StudentVerificationDialog,
);
const UniversityApplicationDialog = onDemand(
  async () => (await import('./university-application-dialog.tsx')).UniversityApplicationDialog,
);

/**
 * `kind` tells the cases apart. `university` is missing when the verification was started from the
 * header and not from a card.
 */
type OpenDialog = { kind: 'verification'; step: VerificationStep; university?: University } | { kind: 'application' };

export function UniversityCommunity() {
  const router = useRouter();
  const { data: user } = useUser();
  const { data, isPending, isError, isSuccess, refetch } = useQuery(universitiesQuery);
  // Kept in state and not in a ref, because the grid needs the element and a ref wouldn't trigger
  // a render once it exists.
  const [scroller, setScroller] = useState<HTMLElement | null>(null);
  const [search, setSearch] = useState('');
  const [dialog, setDialog] = useState<OpenDialog>();
  const [joiningId, setJoiningId] = useState<string>();

  const state = verificationStateOf(user);
  const verified = state === 'verified';
  // Kept apart from `state`, which reports a single standing: for a user whose review is pending,
  // it doesn't tell whether the real name has been checked.
  const realNameVerified = user?.real_name_verified === true;
  const universities = useMemo(() => sortUniversities(listOf(data)), [data]);
  const section = useMemo(() => directorySection(universities, search, verified), [universities, search, verified]);
  // Looked up for verified users only, so a school name in the record of an unverified user isn't
  // presented as confirmed.
  const verifiedName = verified ? findVerifiedUniversityName(user) : '';
  const own = verified ? findUserUniversity(universities, textOf(user?.university_id), verifiedName) : undefined;
  // The name from the user record wins; the directory's name fills in when the record has an id
  // but no readable name.
  const displayName = verifiedName || own?.name || '';

  // For an unverified user the application starts with the current search text as the school's
  // name, so a fruitless search needn't be typed again.
  const apply = () => setDialog({ kind: 'application' });
  // A request that outlives its dialog mustn't close one that was opened since.
  const close = () => setDialog((open) => (open === dialog ? undefined : open));
  // Marks the card as busy while the request runs. Just one id is kept, so the latest press owns
  // the mark.
  const join = async (university: University) => {
    setJoiningId(university.id);
    await joinUniversityCommunity(university, router);
    // If school B was pressed while A was still joining, the state holds B when A ends, and A
    // mustn't clear it.
    setJoiningId((id) => (id === university.id ? undefined : id));
  };
  // A verified user joins at once, and one under review gets a message. Others start verification:
  // at the student record if the real name is done, otherwise at the confirmation. `useStable`
  // keeps the function's identity, so the memoized cards needn't render again with the page.
  const pressCard = useStable((university: University) => {
    if (verified) void join(university);
    else if (state === 'pending') toast('info', '高校认证资料审核中，请耐心等待');
    else setDialog({ kind: 'verification', step: realNameVerified ? 'chsi' : 'confirm', university });
  });

  // An error takes precedence over "school not found", since a list that failed to load says
  // nothing about whether the school exists. When a refetch fails, the query keeps its earlier
  // data, so the error can appear below cards that are still usable.
  return (
    <div ref={setScroller} className="relative h-full overflow-y-scroll px-4.25 pt-4">
      {verified ? (
        <>
          <VerifiedUniversityCard
            displayName={displayName}
            university={own}
            known={data !== undefined}
            onJoin={join}
            onApply={apply}
          />
          <UniversityEvents />
        </>
      ) : (
        <UniversityBanner />
      )}
      <header className="mt-3 flex h-16 items-center gap-3">
        <h2 className="mr-auto shrink-0 text-title font-semibold">
          <span aria-hidden="true" className="mr-2 text-accent">
            ✦
          </span>
          {section.title}
        </h2>
        <UniversityVerificationButton
          state={state}
          displayName={displayName}
          onVerify={(step) => setDialog({ kind: 'verification', step })}
        />
        <SearchBox
          aria-label="搜索学校"
          clearLabel="清除学校搜索"
          placeholder="搜索学校名称"
          value={search}
          onChange={setSearch}
          className="w-60"
        />
      </header>
      {section.id === 'search' && section.items.length === 0 && !isError ? (
        <UniversityEmptyState onApply={apply} />
      ) : (
        <>
          {isPending && <Placeholders />}
          <UniversityGrid universities={section.items} scroller={scroller} joiningId={joiningId} onClick={pressCard} />
          {isSuccess && section.items.length === 0 && (
            <EmptyState icon={<SchoolIcon />} title="暂无已开通的高校社区" className="py-16" />
          )}
          {isError && (
            <FailedState
              title="高校列表加载失败，请稍后重试。"
              onRetry={refetch}
              retryText="重新加载"
              className="py-16"
            />
          )}
          {isSuccess && <ListEndMarker />}
        </>
      )}
      {dialog?.kind === 'verification' && (
        <StudentVerificationDialog
          university={dialog.university}
          initialStep={dialog.step}
          realNameVerified={realNameVerified}
          onClose={close}
        />
      )}
      {dialog?.kind === 'application' && (
        <UniversityApplicationDialog
          initialSchoolName={verified ? displayName : search.trim()}
          realNameVerified={realNameVerified}
          verified={verified}
          onClose={close}
        />
      )}
    </div>
  );
}

/**
 * Uses the class of the community grid, and its height of 82.75 units at 4 px is 331 px, the
 * height of a real card. The page therefore doesn't jump when the schools arrive.
 */
function Placeholders() {
  return (
    <fieldset aria-label="正在加载高校" className={COMMUNITY_GRID}>
      {[1, 2, 3, 4].map((place) => (
        <Skeleton key={place} className="h-82.75 rounded-m" />
      ))}
    </fieldset>
  );
}

/**
 * Shown for a search without matches, where applying to open the school is the useful next step.
 * An empty directory without a search gets the plainer message above instead.
 */
function UniversityEmptyState({ onApply }: { onApply: () => void }) {
  return (
    <EmptyState
      icon={<Picture src="/images/university/empty-school.svg" className="mb-3 h-30" />}
      title="没有找到你的学校"
      hint="申请创建高校社区，审核通过后开放给学生加入"
      className="h-99"
    >
      <Button look="primary" onClick={onApply}>
        申请创建高校社区 ＋
      </Button>
    </EmptyState>
  );
}
