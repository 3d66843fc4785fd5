/*
 * Builds the page around an order's call: order details, seats, service time, call buttons and a
 * chat with the other party. The order id comes from the route, and an invalid one ends in a
 * message. With a valid id the room is requested first; its data and the viewer's id then release
 * two queries, one for the other party's contact and one for the order. The contact's id links the
 * parts, as it selects the chat partner and is looked for among the remote users of the call.
 */
import { type UseQueryResult, useQuery } from '@tanstack/react-query';
import { type ReactNode, useState } from 'react';
import { Button } from '../../kit/controls/button.tsx';
import { EmptyState } from '../../kit/display/empty-state.tsx';
import { ChatIcon, OrderIcon } from '../../kit/display/icons.ts';
import { LoadingState } from '../../kit/display/loading-state.tsx';
import { MessageLine } from '../../kit/display/message-line.tsx';
import { Tag } from '../../kit/display/tag.tsx';
import { useDocumentTitle } from '../../kit/hooks/use-document-title.ts';
import { positiveId } from '../../kit/positive-id.ts';
import { useRoute } from '../../kit/router.ts';
import { companionQuery } from '../../service/companion/companion.ts';
import { avatarUrl } from '../../service/pictures/cdn-url.ts';
import { useUser } from '../../service/session/current-user.ts';
import { useVoice } from '../../voice/react/use-voice.ts';
import type { OrderContact } from '../orders/order-buttons.tsx';
import { OrderDialog } from '../orders/order-dialog.tsx';
import { ORDER_POLL_MS } from '../orders/order-queries.ts';
import { OrderStatusTag } from '../orders/order-status.tsx';
import { BackToMarketplace } from '../parts/back-to-marketplace.tsx';
import { CompanionChat } from '../parts/companion-chat.tsx';
import { CallControls } from './call-controls.tsx';
import { loadOrderForViewer, type ViewerOrder } from './order-room.ts';
import { Seats } from './seats.tsx';
import { ServiceTime } from './service-time.tsx';
import { useOrderCall } from './use-order-call.ts';

/** The voice room of a running order. Leaving the page keeps the call, and leaving the call keeps the order. */
export default function OrderVoiceRoom() {
  useDocumentTitle('陪玩服务房间 - ZOVO');
  const orderId = positiveId(useRoute().values.order_id);
  // The key gives each order its own `Room`, so the local state of one order, such as an open
  // dialog, doesn't carry over to the next.
  if (orderId) return <Room key={orderId} orderId={orderId} />;
  return (
    <Frame>
      <MessageLine className="m-5 grow self-start">订单链接无效，请从订单重新进入。</MessageLine>
    </Frame>
  );
}

/**
 * The shared layout for the invalid, loading and ready states, so the header and the way back are
 * there in all three. An empty or absent title falls back to a general one.
 */
function Frame({ title, children }: { title?: string; children: ReactNode }) {
  return (
    <div className="flex h-full flex-col">
      <header className="flex h-16 shrink-0 items-center border-b border-line pr-3 pl-5 beside-badge:pr-46">
        <div className="min-w-0 grow">
          <p className="text-hint text-muted">陪玩服务房间</p>
          <div className="flex items-center gap-2">
            <h1 className="truncate text-title leading-6 font-semibold">{title || '订单语音房间'}</h1>
            <Tag>双方专属</Tag>
          </div>
        </div>
        <BackToMarketplace title="返回后保持当前语音连接" />
      </header>
      <div className="flex min-h-0 grow">{children}</div>
    </div>
  );
}

/**
 * Combines three sources that fail separately: the call, the contact and the order. A failed order
 * read shows a warning with its own retry, while the call's error has another, and the rest of the
 * page stays usable.
 */
function Room({ orderId }: { orderId: number }) {
  const call = useOrderCall(orderId);
  const { room, inRoom } = call;
  const viewerId = useUser().data?.id;
  // Both queries wait for the room and for the viewer's id. Until then they stay pending without
  // sending a request, which `RoomChat` has to tell apart from a failure.
  const enabled = room.data !== undefined && viewerId !== undefined;
  // The viewer's id is part of the key, so another account doesn't get a contact cached for this
  // one.
  const peer = useQuery({
    ...companionQuery<OrderContact>(['order-room-peer', orderId, viewerId], `/api/orders/${orderId}/contact`),
    enabled,
    refetchOnWindowFocus: false,
  });
  // Polled, so that the status and the service time follow changes made elsewhere. The zero
  // `gcTime` drops the result once nothing uses it, and a later visit reads the order anew.
  const detail = useQuery({
    queryKey: ['order-room-detail', orderId, viewerId],
    // Passing the signal on lets the query cancel the read of either role.
    queryFn: ({ signal }) => loadOrderForViewer(orderId, signal),
    enabled,
    refetchInterval: ORDER_POLL_MS,
    gcTime: 0,
    retry: false,
    meta: { silent: true },
  });
  // Turned into a string because it is compared strictly with the `userId` of the remote users and
  // is also handed to the chat. A missing or invalid id becomes `undefined`.
  const peerId = positiveId(peer.data?.user_id)?.toString();
  // Remote users count just while this order's room is joined, so `peerInVoice` implies `inRoom`.
  // The cases below rely on that when they test it first.
  const peerInVoice = useVoice(({ remoteUsers }) => inRoom && remoteUsers.some(({ userId }) => userId === peerId));

  // The first text is the status line, which gives way to the connecting text while a connection
  // is being made; the second is the hint below the seats.
  const [line, hint] = peerInVoice
    ? ['双方已连接', '语音已就绪，祝你们游戏愉快']
    : inRoom
      ? ['等待对方加入', '对方尚未进入语音，可以先在右侧发送消息']
      : ['语音未连接', '进入语音后即可与对方实时沟通'];

  // Covers just the pending state. A failed room goes on to the full page, where the call's error
  // and its retry are shown.
  if (room.isPending) {
    return (
      <Frame>
        <LoadingState className="grow">正在准备服务房间…</LoadingState>
      </Frame>
    );
  }
  // The title prefers the order's game, then the room's name, and leaves the last fallback to
  // `Frame`.
  return (
    <Frame title={detail.data?.order.game || room.data?.room_name}>
      <div className="flex min-w-0 grow flex-col gap-3 overflow-y-auto px-5 py-4">
        <OrderStrip orderId={orderId} viewed={detail.data} />
        <MessageLine tone="warning" onRetry={detail.refetch} retryText="重新读取">
          {detail.isError && '订单信息暂未同步 '}
        </MessageLine>
        <MessageLine onRetry={call.retry}>{call.error}</MessageLine>
        <div className="mt-auto flex items-end justify-between pt-1">
          <div>
            <p className="text-hint font-medium tracking-widest text-accent">VOICE ROOM</p>
            <h2 className="text-title font-semibold">你们的专属语音空间</h2>
          </div>
          <p role="status" className="flex items-center gap-2 text-note text-muted">
            <span className={`size-2 rounded-full ${inRoom ? 'bg-success' : 'bg-faint'}`} />
            {call.connecting ? '正在连接语音' : line}
          </p>
        </div>
        <Seats inRoom={inRoom} peerInVoice={peerInVoice} peer={peer.data} role={detail.data?.role} />
        <p className="mb-auto text-center text-note text-muted">{hint}</p>
        <ServiceTime order={detail.data?.order} />
        <CallControls call={call} />
        <p className="text-center text-hint text-faint">退出语音不会结束订单 · 返回列表后仍可继续通话</p>
      </div>
      <RoomChat peerId={peerId} peer={peer} roomFailed={room.isError} />
    </Frame>
  );
}

/**
 * Usable before the order has arrived: it shows placeholders and keeps the details button
 * disabled.
 */
function OrderStrip({ orderId, viewed }: { orderId: number; viewed: ViewerOrder | undefined }) {
  const [open, setOpen] = useState(false);
  // The empty object makes both values `undefined` while nothing is loaded. The dialog needs the
  // role as well, since the same order is shown differently to each side.
  const { order, role } = viewed ?? {};
  return (
    <section aria-label="订单服务信息" className="flex items-center gap-3 rounded-m bg-raised py-2 pr-2 pl-4">
      {order ? <OrderStatusTag status={order.status} /> : <Tag tone="quiet">订单同步中</Tag>}
      <b className="truncate font-medium">{order?.service_type || '陪玩服务'}</b>
      <span className="mr-auto shrink-0 text-note text-muted">
        {order ? `${order.duration ?? '—'} 小时` : '正在读取订单'}
      </span>
      <Button size="s" disabled={!order} onClick={() => setOpen(true)}>
        <OrderIcon />
        订单详情
      </Button>
      {open && role && <OrderDialog id={orderId} role={role} onClose={() => setOpen(false)} />}
    </section>
  );
}

interface RoomChatProps {
  /**
   * `undefined` while the contact is loading and also when the response held no valid id.
   */
  peerId: string | undefined;
  peer: UseQueryResult<OrderContact>;
  roomFailed: boolean;
}

/**
 * Chooses between the chat and an empty state with three titles. A known id wins, so the chat
 * stays mounted even if a later contact request fails.
 */
function RoomChat({ peerId, peer, roomFailed }: RoomChatProps) {
  // A response without a valid id is a failure too, or the loading state would never end.
  const failed = !peer.isPending && !peerId;
  return (
    <aside aria-label="与订单对方聊天" className="flex w-96 max-w-2/5 shrink-0 flex-col border-l border-line bg-panel">
      <header className="border-b border-line px-5 py-3">
        <div className="flex items-baseline justify-between">
          <h2 className="font-semibold">房间聊天</h2>
          <span className="text-hint text-faint">双方私信同步</span>
        </div>
        <p className="text-hint text-muted">在这里确认服务约定，交换游戏 ID</p>
      </header>
      {peerId ? (
        <CompanionChat
          selectedUserId={peerId}
          userName={peer.data?.nickname || '对方'}
          headerAvatar={avatarUrl(peer.data?.avatar)}
        />
      ) : (
        <EmptyState
          icon={<ChatIcon />}
          title={failed ? '聊天资料读取失败' : roomFailed ? '房间尚未就绪' : '正在载入聊天…'}
          className="grow"
        >
          {failed && (
            <Button size="s" onClick={() => peer.refetch()}>
              重新加载
            </Button>
          )}
        </EmptyState>
      )}
    </aside>
  );
}
