/*
 * Shows one community post in a dialog over the whole window: its heading, HTML body, author,
 * share and like buttons, and comments. The guild id, the post and the current user select a
 * discussion, and useDiscussion keeps that discussion's likes and comments. The like button and
 * the comment section work on this one object, so both show the same state. Sharing is independent
 * of it: the button rebuilds the page's address on the web base and copies that.
 */
import { copyTextToClipboard } from '../../../kit/clipboard.ts';
import { Button } from '../../../kit/controls/button.tsx';
import { LinkIcon } from '../../../kit/display/icons.ts';
import { Tag } from '../../../kit/display/tag.tsx';
import { SafeHtml } from '../../../kit/html/safe-html.tsx';
import { DialogShell } from '../../../kit/layers/dialog-shell.tsx';
import { AvatarRow } from '../../../service/people/avatar-row.tsx';
import { UserAvatar } from '../../../service/people/user-avatar.tsx';
import { useUser } from '../../../service/session/current-user.ts';
import { openHttpLink, webBase } from '../../../service/window/links.ts';
import { toast } from '../../../service/window/toast-store.ts';
import '../article.css';
import { CloseButton } from '../../../kit/controls/close-button.tsx';
import { useFlash } from '../../../kit/hooks/use-flash.ts';
import { FULL_WINDOW } from '../full-window.ts';
import { type CommunityPost, communityPostDestinationLabel } from '../post.ts';
import { formatCommunityDateTime } from '../post-time.ts';
import { discussionOf } from './discussion.ts';
import { LikeButton } from './like-button.tsx';
import { PostComments } from './post-comments.tsx';
import { useDiscussion } from './use-discussion.ts';

interface CommunityPostDetailProps {
  /**
   * Its likeCount is only a starting value: once the discussion has loaded, the count from there
   * is shown. An empty authorName falls back to a general label.
   */
  item: CommunityPost;
  /** With the prefix "preview:", no request is sent to the service. */
  guildId: string;
  /**
   * Called by the close button and passed to the dialog shell as well, so it must do the whole
   * closing by itself.
   */
  onClose: () => void;
}

/** An article that covers the whole window. Remount for each post. */
export function CommunityPostDetail({ item, guildId, onClose }: CommunityPostDetailProps) {
  const { data: user } = useUser();
  // The hook loads in an effect without dependencies, so another item in the same mounted
  // component would keep the comments and likes of the first. Until the load answers, a post with
  // likeCount 5 shows as not liked, with 5 likes. The discussion is built anew on each render, so
  // likes and comments sent later use the current user.
  const discussion = useDiscussion(discussionOf(guildId, item, user), item.likeCount);
  return (
    <DialogShell label={item.title} onClose={onClose} className={`${FULL_WINDOW} overflow-y-auto`}>
      {/* Below the title bar, so that a double click doesn't reach the window's own close button. */}
      <CloseButton
        label="关闭内容详情"
        title="关闭"
        look="filled"
        size="l"
        round
        onClick={onClose}
        className="fixed top-12 right-7"
      />
      <article className="mx-auto w-full max-w-300 px-[max(88px,12%)] pt-14 pb-20 min-[1240px]:px-37">
        <header className="mb-7">
          <p className="flex gap-2">
            <Tag tone="quiet" className="h-6 px-2 text-hint">
              {communityPostDestinationLabel(item)}
            </Tag>
            {item.pinned && <Tag className="h-6 px-2 text-hint">置顶</Tag>}
          </p>
          <h2 className="mt-3 text-hero font-bold wrap-anywhere select-text">{item.title}</h2>
        </header>
        <CommunityPostContent html={item.content} />
        <footer className="mt-8 flex items-center gap-2.5 border-y border-line py-2">
          <AvatarRow
            size={44}
            avatar={<UserAvatar userId={item.authorId} avatar={item.authorAvatar} className="size-full" />}
            className="-ml-3.25 grow"
          >
            <span className="min-w-0">
              <b className="block truncate font-medium">{item.authorName || '社区管理员'}</b>
              <time className="block text-hint text-faint">{formatCommunityDateTime(item.createdAt)}</time>
            </span>
          </AvatarRow>
          <ShareButton />
          <LikeButton title="点赞" likes={discussion.likes} onClick={discussion.togglePostLike}>
            {discussion.likes.liked ? '已点赞' : '点赞'}
          </LikeButton>
        </footer>
        <PostComments discussion={discussion} user={user} />
      </article>
    </DialogShell>
  );
}

/** Large text must fit, or the article would catch the wheel: its line height is a factor, and it has room around it. */
const CommunityPostContent = ({ html }: { html: string }) => (
  <SafeHtml
    html={html}
    onOpenLink={openHttpLink}
    className="article -m-3 p-3 text-lead leading-[calc(32/15)] [&_img]:h-auto [&_img]:w-full"
  />
);

/**
 * Keeps its own state, so the change of label after copying doesn't render the article and the
 * comments again.
 */
function ShareButton() {
  const [copied, setCopied] = useFlash<boolean>(1600);
  const share = async () => {
    const { pathname, search, hash } = location;
    // The button reports success only if the text was really copied; a false answer leaves its
    // label as it is and shows an error toast.
    if (await copyTextToClipboard(webBase() + pathname + search + hash)) setCopied(true);
    else toast('error', '复制失败，请重试');
  };
  return (
    <Button title="复制内容链接" onClick={() => void share()}>
      <LinkIcon />
      {copied ? '已复制' : '分享'}
    </Button>
  );
}
