import {
  Fragment,
  type MouseEvent,
  memo,
  type ReactNode,
  type Ref,
  useImperativeHandle,
  useLayoutEffect,
  useMemo,
  useRef,
  useState,
} from 'react';
import { copyTextToClipboard } from '../../kit/clipboard.ts';
import { FailedState } from '../../kit/display/failed-state.tsx';
import { ErrorBoundary } from '../../kit/error-boundary.tsx';
import { useStore } from '../../kit/store.ts';
import { ReportReasonModal } from '../../screens.ts';
import type { ChatMessage } from '../formats/chat-message.ts';
import { messagePlainText } from '../formats/game-card.ts';
import { canShowDeleteMessage, getMessageContextMenuPosition } from '../formats/message-rows.ts';
import { imOutage } from '../session/im.ts';
import { isContinuationMessage } from './continuation.ts';
import { DateSeparator } from './date-separator.tsx';
import { DeleteMessageDialog } from './delete-message-dialog.tsx';
import { MessageBubble, type MessageBubbleProps } from './message-bubble.tsx';
import { MessageContextMenu } from './message-context-menu.tsx';
import type { MessageLog } from './message-log.ts';
import { MessageToolbar } from './message-toolbar.tsx';
import { OutageHint } from './outage-hint.tsx';
import { useRowWindow } from './use-row-window.ts';

export interface MessageListProps {
  log: MessageLog;
  /**
   * Extra props for a row's bubble: its side, a badge, another time or name. Keep the function stable (`useCallback`):
   * a new one re-renders all rows.
   */
  bubble?: (message: ChatMessage) => Partial<MessageBubbleProps>;
  /** Renders a non-message row: a date (`DateSeparator` by default) or a local row of the screen. */
  line?: (row: ChatMessage) => ReactNode;
  /** Groups an author's consecutive messages under one header. */
  grouped?: boolean;
  /** Enables reply, copy, report and delete on the rows, except on system notices. */
  onReply?: (message: ChatMessage) => void;
  /** The message that is being replied to. */
  replyingTo?: string;
  /** By default users may delete their own messages. */
  mayDelete?: (message: ChatMessage) => boolean;
  /** The context sent with a message report: `{ source: 'direct_chat', conversation_user_id }` */
  reportContext?: { source: string; [field: string]: unknown };
  onAvatarClick?: (message: ChatMessage, event: MouseEvent<HTMLButtonElement>) => void;
  /** Rendered before the first row, even when there are no rows. */
  start?: ReactNode;
  /** Shown when there are no rows. */
  empty?: ReactNode;
  /** Shown instead of "加载中..." until the history has first loaded. */
  whileLoading?: ReactNode;
  /** Scrolls to new rows with an animation. */
  smooth?: boolean;
  ref?: Ref<MessageListHandle>;
  className?: string;
}

export interface MessageListHandle {
  /** Scrolls a message to the centre. */
  reveal(id: string): void;
}

/**
 * A virtualised message list that stays scrolled to the newest message. `<MessageList log={log} onReply={setReply}
 * replyingTo={reply?.id} reportContext={…} empty="暂无消息" />`
 */
export function MessageList(list: MessageListProps) {
  // Keyed by conversation, so that switching closes any open menu, confirmation or report.
  return <Rows key={list.log.conversationId} {...list} />;
}

const brokenRow = () => <p className="px-5 pt-4 text-center text-note text-faint">这条消息无法显示</p>;

function Rows(list: MessageListProps) {
  const { log, bubble, line, grouped = false, onReply, replyingTo, onAvatarClick, start, empty, className } = list;
  const { mayDelete = canShowDeleteMessage, reportContext = { source: 'chat' } } = list;
  const { rows, loading, failed, notice } = useStore(log);
  const [menu, setMenu] = useState<{ message: ChatMessage; x: number; y: number }>();
  const [deleted, setDeleted] = useState<ChatMessage>();
  const [reported, setReported] = useState<ChatMessage>();
  const outage = useStore(imOutage);

  const latest = useRef({ ...list, mayDelete });
  useLayoutEffect(() => {
    latest.current = { ...list, mayDelete };
  });
  const actions = useMemo<RowActions>(
    () => ({
      reply: (message) => latest.current.onReply?.(message),
      async copy({ content = '' }) {
        log.say((await copyTextToClipboard(messagePlainText(content))) ? '已复制' : '复制失败，请重试');
      },
      report: setReported,
      openMenu(message, event) {
        event.preventDefault();
        const entries = latest.current.mayDelete(message) ? 4 : 3;
        setMenu({ message, ...getMessageContextMenuPosition({ x: event.clientX, y: event.clientY }, entries) });
      },
      openAvatar: (message, event) => latest.current.onAvatarClick?.(message, event),
    }),
    [log],
  );

  const first = start ? 1 : 0;
  const { view, content, drawn, endGap, measure, hold, onScroll, reveal } = useRowWindow({
    count: rows.length + first,
    keyAt: (index) => keyAt(rows, index - first),
    estimate: (index) => usualHeight(rows, index - first, grouped),
    // A reload that brings nothing new doesn't scroll.
    followKey: `${rows.length} ${rows.at(-1)?.id}`,
  });

  useImperativeHandle(list.ref, () => ({
    reveal(id) {
      const index = rows.findIndex((row) => row.id === id);
      if (index >= 0) reveal(index + first);
    },
  }));

  return (
    <div className={`relative flex min-h-0 grow basis-0 flex-col ${className ?? ''}`}>
      <div
        ref={view}
        onScroll={onScroll}
        className={`min-h-0 grow basis-0 overflow-y-auto contain-strict ${list.smooth ? 'scroll-smooth' : ''}`}
      >
        <ol ref={content} aria-label="消息" className="not-empty:pb-4">
          {drawn.map(({ key, index, gap }) => {
            const row = rows[index - first];
            return (
              <Fragment key={key}>
                <Spacer height={gap} />
                <li ref={measure} data-key={key} onPointerDownCapture={() => hold(key)} className="contain-layout">
                  {row ? (
                    <ErrorBoundary resetKey={row} fallback={brokenRow}>
                      <Row
                        row={row}
                        continues={grouped && isContinuationMessage(rows[index - first - 1], row)}
                        isHighlighted={replyingTo === row.id}
                        actions={actions}
                        offersActions={onReply !== undefined}
                        opensAvatar={onAvatarClick !== undefined}
                        bubble={bubble}
                        line={line}
                      />
                    </ErrorBoundary>
                  ) : (
                    start
                  )}
                </li>
              </Fragment>
            );
          })}
          <Spacer height={endGap} />
        </ol>
        {rows.length === 0 &&
          (outage ? (
            <OutageHint className="h-4/5" />
          ) : (
            (loading && list.whileLoading) || (
              <Nothing loading={loading} failed={failed} empty={empty} onRetry={log.reload} />
            )
          ))}
      </div>
      {outage && rows.length > 0 && <OutageHint strip className="mx-5" />}
      {notice && (
        <p
          role="status"
          className="absolute top-3 left-1/2 -translate-x-1/2 rounded-m bg-raised px-4 py-2 text-note shadow-float"
        >
          {notice}
        </p>
      )}
      {menu && (
        <MessageContextMenu
          x={menu.x}
          y={menu.y}
          onClose={() => setMenu(undefined)}
          onReply={() => actions.reply(menu.message)}
          onCopy={() => actions.copy(menu.message)}
          onReport={() => actions.report(menu.message)}
          onDelete={mayDelete(menu.message) ? () => setDeleted(menu.message) : undefined}
        />
      )}
      <DeleteMessageDialog
        open={deleted !== undefined}
        message={deleted}
        onClose={() => setDeleted(undefined)}
        onDelete={async () => {
          if (deleted && (await log.remove(deleted))) setDeleted(undefined);
        }}
      />
      <ReportReasonModal
        open={reported !== undefined}
        onClose={() => setReported(undefined)}
        target={reported && { type: 'message', id: reported.id }}
        context={{ ...reportContext, sender_user_id: reported?.senderUserId, message_type: reported?.type }}
      />
    </div>
  );
}

/** A date can appear twice when clocks disagree, so a date row's key includes the next message. */
function keyAt(rows: ChatMessage[], index: number): string {
  const row = rows[index];
  return row?.type === 'date' ? `${row.id} ${rows[index + 1]?.id}` : (row?.id ?? 'start');
}

/** The row's estimated height with one line of text, in pixels. */
function usualHeight(rows: ChatMessage[], index: number, grouped: boolean): number {
  const row = rows[index];
  if (row?.type === 'date') return 42;
  if (row?.type === 'system') return 34;
  if (!grouped) return 77;
  return row?.senderUserId === rows[index - 1]?.senderUserId ? 33 : 70;
}

/** Fills the space of rows that aren't rendered. */
const Spacer = ({ height }: { height: number }) =>
  height > 0 && <li aria-hidden="true" style={{ height }} className="[overflow-anchor:none]" />;

function Nothing(props: { loading: boolean; failed: boolean; empty: ReactNode; onRetry: () => void }) {
  const { loading, failed, empty, onRetry } = props;
  if (loading) {
    // Fades in late, so that a fast load doesn't make it flash.
    return (
      <p className="p-5 text-center text-note text-faint transition-opacity delay-200 starting:opacity-0">加载中...</p>
    );
  }
  if (failed) return <FailedState onRetry={onRetry} />;
  return typeof empty === 'string' ? <p className="p-5 text-center text-note text-faint">{empty}</p> : empty;
}

interface RowActions {
  reply(message: ChatMessage): void;
  copy(message: ChatMessage): void;
  report(message: ChatMessage): void;
  openMenu(message: ChatMessage, event: MouseEvent): void;
  openAvatar(message: ChatMessage, event: MouseEvent<HTMLButtonElement>): void;
}

interface RowProps extends Pick<MessageListProps, 'bubble' | 'line'> {
  row: ChatMessage;
  continues: boolean;
  isHighlighted: boolean;
  actions: RowActions;
  offersActions: boolean;
  opensAvatar: boolean;
}

const Row = memo(function Row({ row, continues, actions, bubble, line, ...state }: RowProps) {
  const drawn = line?.(row);
  if (drawn) return drawn;
  if (row.type === 'date') return <DateSeparator text={row.content ?? ''} />;

  const given = bubble?.(row);
  const isNotice = row.type === 'system_notification';
  const offersActions = state.offersActions && !isNotice;
  return (
    <div className={continues ? 'pt-0.5' : 'pt-4'}>
      <MessageBubble
        message={row}
        showHeader={!continues}
        continuation={continues}
        isHighlighted={state.isHighlighted}
        onAvatarClick={state.opensAvatar && !isNotice ? (event) => actions.openAvatar(row, event) : undefined}
        onContextMenu={offersActions ? (event) => actions.openMenu(row, event) : undefined}
        toolbar={
          offersActions && (
            <MessageToolbar
              placement={given?.alignment === 'right' ? 'left' : 'right'}
              onReply={() => actions.reply(row)}
              onCopy={() => actions.copy(row)}
              onReport={() => actions.report(row)}
            />
          )
        }
        {...given}
      />
    </div>
  );
});
