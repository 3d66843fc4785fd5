/*
 * Lists the release notes in the order in which the query delivers them, with separate displays
 * for loading, failure and an empty list.
 */
import { useQuery } from '@tanstack/react-query';
import { EmptyState } from '../kit/display/empty-state.tsx';
import { LoadingState } from '../kit/display/loading-state.tsx';
import { MessageLine } from '../kit/display/message-line.tsx';
import { textOf } from '../kit/record.ts';
import { formatReleaseDate, releaseNotesQuery } from './release-notes.ts';

export function ChangelogTab() {
  // After a failed reload the query can still hold earlier notes, which then stay listed below the
  // error line. The empty text needs a list that is known to be empty, so it does not appear while
  // the notes are undefined or after an error.
  const { data: notes, isPending, isError, refetch } = useQuery(releaseNotesQuery);
  return (
    <>
      {isPending && <LoadingState>正在加载更新记录...</LoadingState>}
      {isError && (
        <MessageLine onRetry={refetch} retryText="重新加载" className="mb-5">
          更新记录加载失败
        </MessageLine>
      )}
      {!isError && notes?.length === 0 && <EmptyState title="暂无更新记录" className="py-20" />}
      <div className="divide-y divide-line select-text">
        {notes?.map((note) => (
          <article key={note.id} className="py-5 first:pt-1">
            <h4 className="text-lead font-semibold">
              {formatReleaseDate(note.release_date)}
              <span className="ml-2 text-note font-normal text-faint">(版本{textOf(note.version)})</span>
            </h4>
            <p className="mt-2 leading-7 whitespace-pre-line wrap-anywhere text-muted">{textOf(note.content)}</p>
          </article>
        ))}
      </div>
    </>
  );
}
