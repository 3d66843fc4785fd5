/*
 * Shows the help tab: buttons for customer service and feedback, and below them a searchable list
 * of questions by category. The configuration is turned into help content, the chosen category and
 * the search text narrow it to the displayed questions, and a single expanded position tells which
 * one is open. A focus of 'fraud' drives the same state from outside: it selects the guide's
 * category, clears the search, opens the guide and then scrolls to it.
 */
import { useLayoutEffect, useMemo, useRef, useState } from 'react';
import { Button } from '../../kit/controls/button.tsx';
import { SearchBox } from '../../kit/controls/search-box.tsx';
import { Tabs } from '../../kit/controls/tabs.tsx';
import { EmptyState } from '../../kit/display/empty-state.tsx';
import { ChatIcon, ChevronDownIcon, EditIcon, QuestionIcon } from '../../kit/display/icons.ts';
import { Picture } from '../../kit/display/picture.tsx';
import { openDirectChat } from '../../messaging/direct-message-origin-store.ts';
import { getRuntimeText, useClientOperationsConfig } from '../../service/runtime-config.ts';
import { getCurrentUserId } from '../../service/session/tokens.ts';
import { settings } from '../../service/settings.ts';
import { Section } from '../parts/section.tsx';
import { COMMUNITY_CATEGORY, type HelpQuestion } from './builtin-help.ts';
import { FeedbackModal } from './feedback-modal.tsx';
import { findFraudGuide, helpContentOf, searchQuestions } from './help-content.ts';

export function HelpTab({ focus }: { focus?: string }) {
  // The revision decides when the help content is rebuilt. The content object therefore stays the
  // same between revisions, which the effect below relies on, as it runs again whenever that
  // object changes.
  const { revision, section, isEnabled } = useClientOperationsConfig();
  // biome-ignore lint/correctness/useExhaustiveDependencies: a refresh of the same revision must not repeat the focus.
  const help = useMemo(() => helpContentOf(section('help_center')), [revision]);
  const support = section('support');
  // A support section without an enabled field counts as enabled; only a literal false there, or
  // the customer_service feature being off, disables the button.
  const serviceAvailable = isEnabled('customer_service') && support.enabled !== false;

  const [chosen, setChosen] = useState(COMMUNITY_CATEGORY);
  const [search, setSearch] = useState('');
  // Position in the list as displayed, so at most one question is open at a time. Undefined means
  // that all are closed.
  const [expanded, setExpanded] = useState<number>();
  const [feedbackOpen, setFeedbackOpen] = useState(false);
  // The chosen name may be missing from the configuration, at the start or after a refresh. The
  // first category is displayed then, while the choice itself is kept and applies again if its
  // category returns. The last fallback covers an empty category list, for which the lookup below
  // yields no questions.
  const category = help.content.has(chosen) ? chosen : (help.categories[0] ?? COMMUNITY_CATEGORY);
  const questions = searchQuestions(help.content.get(category) ?? [], search);

  const list = useRef<HTMLOListElement>(null);
  // A layout effect, so that the state set here is rendered before the browser paints and the
  // previous category doesn't flash up first. It runs on mount and whenever focus or the help
  // content changes.
  useLayoutEffect(() => {
    const guide = focus === 'fraud' ? findFraudGuide(help) : undefined;
    if (!guide) return;
    setChosen(guide.category);
    // The guide's position refers to the unfiltered category, so a remaining search would make it
    // point at another question or at none.
    setSearch('');
    setExpanded(guide.position);
    // The guide's row may not exist until the state above has been rendered, hence the delay and
    // the lookup of the row only when the timer fires. If the row is missing even then, nothing
    // scrolls.
    const timer = setTimeout(
      () => list.current?.children[guide.position]?.scrollIntoView({ behavior: 'smooth', block: 'center' }),
      80,
    );
    // Drops a pending scroll when the tab unmounts or the effect runs again, so an outdated
    // position isn't scrolled to.
    return () => clearTimeout(timer);
  }, [focus, help]);

  return (
    <Section title="帮助与客服">
      <p className="mt-2">
        客服工作时间段为{getRuntimeText(support.working_hours, '09:00-24:00')}，您可以选择联系客服人员或提交问题反馈
      </p>
      <div className="mt-4 mb-7 flex items-center gap-2.5">
        <Button
          look="primary"
          disabled={!serviceAvailable}
          onClick={() => openDirectChat(settings.CUSTOMER_SERVICE_USER_ID, getCurrentUserId() ?? '')}
        >
          <ChatIcon />
          {serviceAvailable ? '联系客服' : '客服暂不可用'}
        </Button>
        <Button onClick={() => setFeedbackOpen(true)}>
          <EditIcon />
          问题反馈
        </Button>
        <SearchBox placeholder="搜索" value={search} onChange={setSearch} className="ml-auto w-56 min-w-0" />
      </div>
      <Tabs
        label="问题分类"
        tabs={help.categories.map((name) => ({ value: name, label: name }))}
        value={category}
        onChange={(name) => {
          setChosen(name);
          // Positions start again from 0 in each category, so keeping this one would open an
          // unrelated question there.
          setExpanded(undefined);
        }}
        className="flex-wrap border-line border-b"
      />
      {questions.length === 0 && <EmptyState icon={<QuestionIcon />} title="暂无相关问题" className="py-20" />}
      <ol ref={list} className="divide-y divide-line">
        {questions.map((question, position) => (
          <Question
            // biome-ignore lint/suspicious/noArrayIndexKey: configured questions have no id, and may repeat.
            key={position}
            {...question}
            number={position + 1}
            open={expanded === position}
            onToggle={() => setExpanded(expanded === position ? undefined : position)}
          />
        ))}
      </ol>
      <FeedbackModal open={feedbackOpen} onClose={() => setFeedbackOpen(false)} />
    </Section>
  );
}

/**
 * One numbered question whose answer is rendered only while open. It keeps no state: the parent
 * decides which is open, and aria-expanded both informs assistive technology and turns the arrow.
 * Questions built from the configuration carry no images, since questionOf sets only the question
 * and its paragraphs.
 */
function Question({
  question,
  paragraphs,
  images,
  number,
  open,
  onToggle,
}: HelpQuestion & { number: number; open: boolean; onToggle: () => void }) {
  return (
    <li>
      <button
        type="button"
        aria-expanded={open}
        onClick={onToggle}
        className="group flex w-full items-center justify-between gap-4 py-4 text-left font-medium transition-colors hover:text-accent"
      >
        <span className="min-w-0 wrap-anywhere">
          ({number}) {question}
        </span>
        <ChevronDownIcon className="size-4 text-faint transition-transform group-aria-expanded:rotate-180" />
      </button>
      {open && (
        <div className="mb-4 grid grid-cols-1 gap-2.5 rounded-m bg-panel p-5 wrap-anywhere text-muted select-text">
          {paragraphs.map((text, index) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: paragraphs never move.
            <p key={index}>{text}</p>
          ))}
          {images?.map(({ src, alt, caption }) => (
            <figure key={src} className="mt-3">
              <Picture
                src={src}
                alt={alt}
                ratio={2}
                className="mx-auto max-h-90 w-full max-w-140 rounded-m object-contain outline outline-line"
              />
              <figcaption className="mt-2 text-center text-hint text-faint">{caption}</figcaption>
            </figure>
          ))}
        </div>
      )}
    </li>
  );
}
