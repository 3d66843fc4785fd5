/*
 * Renders one scrollable page of people components, fed with sample friends that are built once
 * when the module loads. The static samples share one empty callback, while the sections that open
 * something hold their own state, so opening a popup or dialog there does not re-render the rest
 * of the page. The query client provider wraps both the page and the toast host, which stands
 * outside the scrolling area. Sample order matters, because some sections pick people by their
 * position in the list.
 */
import { QueryClientProvider } from '@tanstack/react-query';
import { type ReactNode, useState } from 'react';
import { Button } from '../../kit/controls/button.tsx';
import { Picture } from '../../kit/display/picture.tsx';
import { UnreadBadge } from '../../kit/display/unread-badge.tsx';
import { Wordmark } from '../../kit/display/wordmark.tsx';
import type { Anchor } from '../../kit/layers/place.ts';
import { usePopup } from '../../kit/layers/popup.ts';
import { FriendProfile } from '../../messaging/people/friend-profile-modal.tsx';
import { MemberContextMenu } from '../../messaging/people/member-context-menu.tsx';
import { ReportReasonModal } from '../../messaging/people/report-reason-modal.tsx';
import { UserCard, UserPopupCard } from '../../messaging/people/user-popup-card.tsx';
import { MERIT_LEVELS } from '../../service/guild/levels/merit-level.ts';
import { MeritLevelBadge } from '../../service/guild/levels/merit-level-badge.tsx';
import { type Friend, friendCard, type UserCardProfile } from '../../service/people/friend.ts';
import { PresenceStatusBadge } from '../../service/people/presence-status.tsx';
import { UserAvatar } from '../../service/people/user-avatar.tsx';
import { queryClient } from '../../service/query-client.ts';
import { ToastHost } from '../../service/window/toast-host.tsx';

/**
 * Fills in a complete Friend from an id and a name. The uid is the id plus 880,000, so 1003
 * becomes 881003, and the avatar key carries the same id. The extra fields are spread last and
 * therefore win over the defaults, which is how a sample gets its own region.
 */
const person = (user_id: number, nickname: string, more: Partial<Friend> = {}): Friend => ({
  user_id,
  uid: 880_000 + user_id,
  nickname,
  avatar: `avatar/${user_id}`,
  ip_location: '上海',
  ...more,
});

/** Users of the stand-in service, which supplies their avatars and frames. */
const host = person(1003, '橘子汽水', {
  ip_location: '广东',
  activity: { type: 'playing', name: '英雄联盟', detail: '排位赛 · 第 18 分钟', icon: '/images/home/imgImage13.webp' },
});
/**
 * The one sample with a cover. Its activity has neither detail nor icon, unlike the playing one
 * above, and the profile section is built from it.
 */
const listener = person(1004, '阿飞', {
  ip_location: '四川',
  cover: 'cover/1004',
  activity: { type: 'listening', name: '晴天' },
});
/**
 * Has no activity, so the second card in the list below is the plain counterpart of the first.
 */
const newcomer = person(1005, '北风', { ip_location: '黑龙江' });
/**
 * Avatars relies on these positions: indexes 0 to 2 carry the presence marks and index 4, user
 * 1017, carries the unread counts. Add new people at the end to keep those samples as they are.
 * The last entry has id 0, which is falsy and makes Avatars choose a different avatar value.
 */
const people = [host, listener, newcomer, person(1006, '小满'), person(1017, '鲸落'), person(0, '')];

/**
 * One card has a bio and the other gets none here. The page keys the cards by id, so two entries
 * for the same friend would clash.
 */
const cards: UserCardProfile[] = [
  { ...friendCard(host), bio: '峡谷夜猫子的管家，八点以后都在。' },
  friendCard(newcomer),
];

/**
 * These strings go into both the picture file names and the LV. badge names. A level added to
 * MERIT_LEVELS therefore appears in both sections by itself, but needs a merit-level picture with
 * its key in the name.
 */
const levels = Object.keys(MERIT_LEVELS);
/**
 * Given to components whose actions have nothing to change on this page.
 */
const noop = () => {};

/** Shows every user-related component in each of its states. */
export default function PeopleGallery() {
  // A friend with a truthy `playing` gets a 500-pixel box and a message handler; otherwise the box
  // is 380 pixels high and onMessage is undefined. Height and handler hang on the same field, so a
  // change to one sample affects both.
  return (
    <QueryClientProvider client={queryClient}>
      <main className="h-full overflow-y-auto bg-page px-8 py-7">
        <header className="mb-7 flex items-end gap-4">
          <Wordmark className="w-46 text-text" />
          <p className="pb-3 text-muted">一个人能开局，一群人才叫开黑。</p>
        </header>
        <div className="grid grid-cols-[1fr_320px_420px] items-start gap-x-8">
          <div>
            <Avatars />
            <MeritBadges />
          </div>
          <Section title="名片">
            <div className="grid gap-5">
              {cards.map((friend) => (
                <Box key={friend.id} height={friend.playing ? 500 : 380}>
                  <UserCard friend={friend} onClose={noop} onMessage={friend.playing ? noop : undefined} />
                </Box>
              ))}
            </div>
          </Section>
          <div>
            <Section title="资料">
              <Box height={666}>
                <FriendProfile
                  friend={{ ...friendCard(listener), bio: '打野位，脾气好，输了也不喷。' }}
                  onClose={noop}
                  onMessage={noop}
                  onAddFriend={noop}
                  canEditNote
                  onUpdateNote={noop}
                />
              </Box>
            </Section>
            <Section title="功勋">
              <div className="flex justify-between rounded-m bg-panel px-5 py-4">
                {levels.map((level) => (
                  <Picture key={level} src={`/images/merit-levels/merit-level-${level}.png`} className="size-14" />
                ))}
              </div>
            </Section>
            <Report />
            <MemberMenu />
          </div>
        </div>
      </main>
      <ToastHost />
    </QueryClientProvider>
  );
}

/**
 * Sets the heading and the bottom margin that separate the blocks of a column, also for the
 * sections rendered by the functions below.
 */
const Section = ({ title, children }: { title: string; children: ReactNode }) => (
  <section className="mb-7">
    <h2 className="mb-3 text-note text-faint">{title}</h2>
    {children}
  </section>
);

/**
 * Gives its child a definite height in a flex column, as a popup or dialog frame would. Whatever
 * is taller than that is cut off rather than scrolled, so a card that grows needs a larger number
 * at the place of use.
 */
const Box = ({ height, children }: { height: number; children: ReactNode }) => (
  <div style={{ height }} className="flex flex-col overflow-hidden rounded-l bg-raised shadow-float">
    {children}
  </div>
);

/**
 * The avatars act as buttons that share a single popup card, so pressing another one replaces the
 * friend shown instead of opening a second card.
 */
function Avatars() {
  // Friend and rectangle are kept in one value, so the card cannot get one without the other;
  // undefined means closed. The rectangle is measured at the click and is not measured again if
  // the page scrolls while the card is open.
  const [shown, setShown] = useState<{ friend: Friend; anchorRect: DOMRect }>();
  // Id 0 skips its generated key avatar/0. The presence samples pair online, away and invisible
  // with the first three people. The unread counts 0, 9, 99 and 150 cover nothing unread and one,
  // two and three digits, and they also serve as keys, so a count may appear just once.
  return (
    <>
      <Section title="头像与头像框">
        <div className="grid grid-cols-3 justify-items-center gap-y-14 py-9">
          {people.map((friend) => (
            <button
              key={friend.user_id}
              type="button"
              aria-label={`查看 ${friend.nickname || friend.user_id}`}
              onClick={({ currentTarget }) => setShown({ friend, anchorRect: currentTarget.getBoundingClientRect() })}
            >
              <UserAvatar userId={friend.user_id} avatar={friend.user_id ? friend.avatar : ''} className="size-20" />
            </button>
          ))}
        </div>
      </Section>
      <Section title="状态与未读">
        <div className="flex justify-between">
          {['online', 'away', 'invisible'].map((status, index) => (
            <span key={status} className="relative">
              <UserAvatar avatar={people[index]?.avatar} className="size-10" />
              <PresenceStatusBadge status={status} />
            </span>
          ))}
          {[0, 9, 99, 150].map((count) => (
            <span key={count} className="relative">
              <UserAvatar avatar={people[4]?.avatar} className="size-10" />
              <UnreadBadge count={count} className="absolute -top-1.5 -right-1.5" />
            </span>
          ))}
        </div>
      </Section>
      <UserPopupCard
        open={Boolean(shown)}
        onClose={() => setShown(undefined)}
        friend={shown && friendCard(shown.friend)}
        anchorRect={shown?.anchorRect}
        placement="right"
        onMessage={noop}
      />
    </>
  );
}

/**
 * Every row shows one level name in three forms of the badge: header, default and message. After
 * the names made from the known levels come two more, LV.0 and a name without the LV. prefix, to
 * show what the badge makes of them. Only the header form gets the detail text.
 */
function MeritBadges() {
  return (
    <Section title="功勋等级">
      <div className="grid gap-4">
        {[...levels.map((level) => `LV.${level}`), 'LV.0', '新兵'].map((name) => (
          <div key={name} className="grid h-7 grid-cols-3 items-center justify-items-start">
            <MeritLevelBadge size="header" levelName={name} detail="距 并肩作战 还差 320" />
            <MeritLevelBadge levelName={name} className="justify-self-center" />
            <MeritLevelBadge size="message" levelName={name} className="justify-self-end" />
          </div>
        ))}
      </div>
    </Section>
  );
}

/**
 * The modal stays rendered and is told through `open` whether to show, so state it holds itself is
 * not dropped by unmounting when it closes.
 */
function Report() {
  const [reports, setReports] = useState(false);
  return (
    <Section title="举报">
      <Button onClick={() => setReports(true)}>举报</Button>
      <ReportReasonModal open={reports} onClose={() => setReports(false)} context={{ source: 'gallery' }} />
    </Section>
  );
}

/**
 * The menu gets a constant `open`, so the anchor is the one prop here that carries the popup's
 * state to it. A right click on the button hands the event to openHere, and a normal click does
 * nothing.
 */
function MemberMenu() {
  const menu = usePopup();
  // Volume and note are held here and passed back down, so edits made in the menu show at once and
  // survive closing it. They are not sent anywhere and start again at their initial values when
  // the page is mounted anew.
  const [volume, setVolume] = useState(80);
  const [note, setNote] = useState('');
  return (
    <Section title="成员菜单">
      <Button onContextMenu={menu.openHere}>右键打开</Button>
      <MemberContextMenu
        open
        onClose={menu.close}
        anchorRect={menu.anchor as Anchor | undefined}
        volume={volume}
        onVolumeChange={setVolume}
        onAddFriend={noop}
        canEditNote
        note={note}
        onUpdateNote={setNote}
      />
    </Section>
  );
}
