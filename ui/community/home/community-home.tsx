/*
 * Shows the home channel of one guild and owns the state of its dialogs: the selected tab, the
 * opened post, the editor and the content manager. The posts query feeds everything. Visible posts
 * are filtered by tab, sorted and handed to one of two feeds, chosen by whether the guild has a
 * numeric university id, while the manager gets the unfiltered list. Opening a post from a feed or
 * from the manager takes the same path, which marks it read before it shows a web address or the
 * detail view. Saving and moderating go through the functions in post-queries, with the guild id
 * added here.
 */
import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { Button } from '../../kit/controls/button.tsx';
import { EditIcon, ListIcon, SchoolIcon } from '../../kit/display/icons.ts';
import { ErrorBoundary } from '../../kit/error-boundary.tsx';
import { useStable } from '../../kit/hooks/use-stable.ts';
import { onDemand } from '../../kit/on-demand.tsx';
import { UniversityTeamsSection } from '../../screens.ts';
import { desktop } from '../../service/desktop.ts';
import type { Guild } from '../../service/guild/guild.ts';
import { useUser } from '../../service/session/current-user.ts';
import { openHttpLink } from '../../service/window/links.ts';
import { toast } from '../../service/window/toast-store.ts';
import { HomeCover } from './cover/home-cover.tsx';
import { type HomeTab, postsOfTab } from './feed/feed.ts';
import { GuildFeed } from './feed/guild-feed.tsx';
import { HomeNavigation } from './feed/home-navigation.tsx';
import { UniversityFeed } from './feed/university-feed.tsx';
import { type CommunityPost, compareCommunityPosts, isCommunityPostVisible, normalizeCommunityLink } from './post.ts';
import { moderatePost, postsQuery, savePost } from './post-queries.ts';
import { useReadState } from './read-state.ts';

/**
 * The detail view, the editor and the manager sit behind dynamic imports, so their code isn't part
 * of this module's static imports. Each loader unwraps the named export.
 */
const CommunityPostDetail = onDemand(async () => (await import('./detail/post-detail.tsx')).CommunityPostDetail);
const CommunityPostEditor = onDemand(async () => (await import('./editor/post-editor.tsx')).CommunityPostEditor);
const CommunityContentManager = onDemand(
  async () => (await import('./manager/content-manager.tsx')).CommunityContentManager,
);

export interface CommunityHomeProps {
  guild: Guild;
  /** Uploads the cropped picture, and rejects on failure. Set only if the user may edit the cover. */
  onEditCover?: (file: File) => Promise<void>;
  /**
   * Is passed to the posts query, shows the publish and manage buttons, and also gates the manager
   * itself, so losing the permission closes an open manager.
   */
  canManageContent: boolean;
}

/** The home channel of a guild: its cover and its posts, with the editor and the manager for moderators. */
export const CommunityHome = (home: CommunityHomeProps) => <GuildHome key={home.guild.id} {...home} />;

/**
 * Handles posts whose content is a link. A link that can't be normalised ends in a toast and opens
 * nothing. The in-app window needs both the 'client' mode and a desktop shell that offers
 * webActivity; without the latter, a 'client' post opens as an ordinary link.
 */
function openWebPost({ content, linkOpenMode }: CommunityPost): void {
  const address = normalizeCommunityLink(content);
  if (!address) toast('error', '活动链接无效');
  else if (linkOpenMode === 'client' && desktop.webActivity) desktop.webActivity.open(address);
  else openHttpLink(address);
}

/**
 * Relies on being keyed by guild id: switching guilds remounts it, so a tab, an opened post or a
 * half-finished edit never carries over to another guild.
 */
function GuildHome({ guild, onEditCover, canManageContent }: CommunityHomeProps) {
  const guildId = guild.id;
  // A missing or null id makes this an ordinary guild home.
  const isUniversity = typeof guild.university_id === 'number';
  const query = useQuery(postsQuery(guildId, canManageContent));
  const { readIds, markRead } = useReadState(guildId);
  const [tab, setTab] = useState<HomeTab>('latest');
  // A copy of the post as it was when opened. The detail view is rendered only while query.data
  // still contains its id, so a post that leaves the list takes its detail view with it. That
  // check reads query.data and not posts, which is empty after a failed query, so a failed refetch
  // doesn't close what the user is reading.
  const [openPost, setOpenPost] = useState<CommunityPost>();
  // Undefined means closed, an object without a post means a new post, and an object with a post
  // means editing that one.
  const [editor, setEditor] = useState<{ post?: CommunityPost }>();
  const [managing, setManaging] = useState(false);

  // After a failure the cache still holds the posts of an earlier visit.
  const posts = query.isSuccess ? query.data : [];
  // Readers see only these, and the unread count and "mark all read" cover them across all tabs.
  // The manager gets posts instead, so moderators can still reach the ones hidden here.
  const visible = posts.filter((post) => isCommunityPostVisible(post));
  // The manager also calls this, so it is closed first and doesn't stay above the opened post. Web
  // posts have no detail view; they count as read as soon as they are clicked, even if their link
  // turns out to be invalid.
  const openCommunityPost = useStable((post: CommunityPost) => {
    setManaging(false);
    markRead([post]);
    if (post.type === 'web') openWebPost(post);
    else setOpenPost(post);
  });
  const feed = { tab, posts: postsOfTab(visible, tab).sort(compareCommunityPosts), readIds, onOpen: openCommunityPost };

  return (
    <div className="size-full overflow-y-auto [scrollbar-gutter:stable]">
      <div
        className={`mx-auto max-w-350 pt-5 pr-4 pb-8 pl-6 ${isUniversity ? 'transition-opacity duration-200 starting:opacity-0' : ''}`}
      >
        <HomeCover image={guild.home_cover_image} isUniversity={isUniversity} onEditCover={onEditCover} />
        <HomeNavigation
          tab={tab}
          onTab={setTab}
          unread={visible.filter((post) => !readIds.has(post.id))}
          onMarkAllRead={() => markRead(visible)}
        >
          {canManageContent && (
            <>
              <Button look="primary" size="s" onClick={() => setEditor({})}>
                <EditIcon />
                发布
              </Button>
              <Button size="s" onClick={() => setManaging(true)}>
                <ListIcon />
                内容管理
              </Button>
            </>
          )}
        </HomeNavigation>
        {isUniversity ? (
          <div className="grid grid-cols-1 gap-5">
            {tab === 'latest' && (
              <ErrorBoundary>
                <UniversityTeamsSection guildId={guildId} />
              </ErrorBoundary>
            )}
            <UniversityFeed
              key={tab}
              {...feed}
              state={query.isSuccess ? 'ready' : query.isFetching ? 'loading' : 'failed'}
              onRetry={() => void query.refetch()}
            />
            <StudentNote guild={guild} />
          </div>
        ) : (
          <GuildFeed {...feed} />
        )}
      </div>

      {openPost && query.data?.some(({ id }) => id === openPost.id) && (
        <CommunityPostDetail
          key={openPost.id}
          item={openPost}
          guildId={guildId}
          onClose={() => setOpenPost(undefined)}
        />
      )}
      <CommunityPostEditor
        open={editor !== undefined}
        guildId={guildId}
        editingItem={editor?.post}
        onSave={(post, known) => savePost(guildId, post, known)}
        onClose={() => setEditor(undefined)}
      />
      <CommunityContentManager
        open={managing && canManageContent}
        // An article is edited from here, and must be the current one.
        items={query.isFetchedAfterMount ? posts : []}
        onOpen={openCommunityPost}
        onEdit={(post) => {
          // Closes the manager before the editor opens, so the two dialogs aren't stacked.
          setManaging(false);
          setEditor({ post });
        }}
        onAction={(post, action) => moderatePost(guildId, post, action)}
        onClose={() => setManaging(false)}
      />
    </div>
  );
}

/**
 * Tells verified students that they are in their own university's home. It is rendered only in the
 * university branch, where the guild's id is a number, so two missing ids can't count as a match
 * here.
 */
function StudentNote({ guild }: { guild: Guild }) {
  const { data: user } = useUser();
  if (!user?.university_verified || user.university_id !== guild.university_id) return null;
  return (
    <p className="flex items-center justify-center gap-1.5 text-note text-faint">
      <SchoolIcon className="size-4" />
      已以本校学生身份进入{user.university_name || guild.name}
    </p>
  );
}
