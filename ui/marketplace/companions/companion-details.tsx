import { useEffect, useRef, useState } from 'react';
import { Button } from '../../kit/controls/button.tsx';
import { EmptyState } from '../../kit/display/empty-state.tsx';
import { Picture } from '../../kit/display/picture.tsx';
import { companionPost } from '../../service/companion/companion.ts';
import type { CompanionOrder } from '../../service/companion/companion-order.ts';
import type { BookingSelection, CompanionPerson } from '../../service/companion/companion-person.ts';
import { companionGameInfo, useCompanionGameCatalog } from '../../service/companion/service-games.ts';
import { DEFAULT_USER_AVATAR } from '../../service/pictures/cdn-url.ts';
import { CustomerOrder } from '../orders/customer-order.tsx';
import { LateOrder, useNewOrder } from '../orders/late-order.tsx';
import { useAction } from '../parts/action.tsx';
import { CompanionChat } from '../parts/companion-chat.tsx';
import { CompanionDialog } from '../parts/companion-dialog.tsx';
import { resolveBooking } from './booking.ts';
import { BookingBar } from './booking-bar.tsx';
import { CompanionHero } from './companion-hero.tsx';
import { CompanionMedia } from './companion-media.tsx';
import { CompanionServices } from './companion-services.tsx';

export interface CompanionDetailsProps {
  person: CompanionPerson;
  /** The peer of the chat pane. */
  chatUserId?: string;
  /** Its `game` is an id of `person.games`. */
  initialSelection?: BookingSelection;
  /**
   * Creates the order, which the panel then takes to payment. `onLate` receives it if it shows up only after the booking
   * was reported as unclear.
   */
  onSubmit: (selection: BookingSelection, onLate: (order: CompanionOrder) => void) => Promise<CompanionOrder>;
  /** The viewer is this companion. */
  isOwner?: boolean;
  onManage?: () => void;
}

/** Counts the visit once, although effects run again whenever a hidden page returns. */
function useViewCount(id: number, counts: boolean): void {
  const counted = useRef<number>(undefined);
  useEffect(() => {
    if (!counts || counted.current === id) return;
    counted.current = id;
    companionPost(`/api/coaches/${id}/view`).catch(() => {});
  }, [id, counts]);
}

/** A companion's profile with the booking bar, beside a chat with them. It fills a `CompanionDialog` with `profile`. */
export function CompanionDetails({
  person,
  chatUserId,
  initialSelection,
  onSubmit,
  isOwner,
  onManage,
}: CompanionDetailsProps) {
  const [wish, setWish] = useState<Partial<BookingSelection>>(initialSelection ?? {});
  const [order, setOrder] = useState<CompanionOrder>();
  const [late, setLate] = useState<CompanionOrder>();
  const showNew = useNewOrder(setOrder);
  const action = useAction();
  const booking = resolveBooking(person, wish);
  const catalogue = useCompanionGameCatalog(booking.games);
  useViewCount(person.id, !isOwner && person.id >= 1);

  const change = (changed: Partial<BookingSelection>) => setWish({ ...wish, ...changed });
  const book = async () => {
    const { game = '', service = '', quantity } = booking;
    const selection = { game: companionGameInfo(game, catalogue).name, service, hours: quantity };
    setLate(undefined);
    showNew(await onSubmit(selection, setLate));
  };

  const pay = (booked: CompanionOrder) => {
    setLate(undefined);
    setOrder(booked);
  };

  return (
    <div inert={order !== undefined} className="flex min-h-0 grow">
      <div className="flex min-w-0 grow flex-col">
        <div className="grid min-h-0 grow grid-cols-1 content-start gap-6 overflow-y-auto p-6 [scrollbar-gutter:stable]">
          <CompanionHero person={person} />
          <CompanionServices person={person} booking={booking} catalogue={catalogue} onChange={change} />
          <CompanionMedia person={person} />
        </div>
        <footer className="border-t border-line px-6 py-4">
          {isOwner ? (
            <div className="flex items-center justify-between gap-4 text-muted">
              这是你的陪玩服务资料，无法向自己下单。
              <Button look="primary" onClick={() => onManage?.()}>
                管理服务
              </Button>
            </div>
          ) : (
            <BookingBar
              notice={<LateOrder order={late} onPay={pay} />}
              booking={booking}
              accepting={person.accepting}
              action={action}
              onQuantityChange={(hours) => change({ hours })}
              onBook={book}
            />
          )}
        </footer>
      </div>
      <aside aria-label="与陪玩私聊" className="flex w-96 max-w-2/5 shrink-0 flex-col border-l border-line bg-panel">
        {chatUserId ? (
          <CompanionChat selectedUserId={chatUserId} userName={person.name} headerAvatar={person.avatar} />
        ) : (
          <EmptyState
            icon={
              <Picture
                src={person.avatar}
                fallback={DEFAULT_USER_AVATAR}
                className="mb-3 size-18 rounded-full object-cover"
              />
            }
            title={person.name}
            hint="账号资料暂未同步，暂时无法发起私聊。"
            className="grow"
          />
        )}
      </aside>
      {order && (
        <CompanionDialog title="订单支付" profile onClose={() => setOrder(undefined)}>
          <div data-companion-payment-dialog="true" className="mx-auto w-full max-w-210 px-6 py-[4vh]">
            <CustomerOrder id={order.id} initialOrder={order} />
          </div>
        </CompanionDialog>
      )}
    </div>
  );
}
