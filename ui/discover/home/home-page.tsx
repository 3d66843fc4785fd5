/*
 * Sets the document title and lays the discover feed beside the friend panel at full height.
 */
import { useDocumentTitle } from '../../kit/hooks/use-document-title.ts';
import { DiscoverFeed } from './discover-feed.tsx';
import { FriendPanel } from './friend-panel.tsx';

export default function HomePage() {
  useDocumentTitle('ZOVO - 游戏陪玩平台');
  return (
    <div className="flex h-full">
      <DiscoverFeed />
      <FriendPanel />
    </div>
  );
}
