import { DndContext, type DndContextProps, PointerSensor, pointerWithin, useSensor, useSensors } from '@dnd-kit/core';
import { SortableContext, useSortable, verticalListSortingStrategy } from '@dnd-kit/sortable';
import { type ComponentProps, type ReactNode, useMemo } from 'react';
import { DragIcon } from '../../kit/display/icons.ts';

const AFTER_5_PX = { activationConstraint: { distance: 5 } };
const say = () => undefined;
const FIXED: DndContextProps = {
  // A drop outside the list's own rows has no target.
  collisionDetection: pointerWithin,
  modifiers: [({ transform }) => ({ ...transform, x: 0 })],
  // The library's default announcements are in English and mention keys that do nothing here.
  accessibility: {
    announcements: { onDragStart: say, onDragOver: say, onDragEnd: say, onDragCancel: say },
    screenReaderInstructions: { draggable: '' },
  },
};

interface SortableListProps {
  ids: string[];
  /** The row at `from` was dropped on the row at `to`. */
  onMove: (from: number, to: number) => void;
  children: ReactNode;
}

/** `SortableRow`s that the pointer can reorder. */
export function SortableList({ ids, onMove, children }: SortableListProps) {
  const sensors = useSensors(useSensor(PointerSensor, AFTER_5_PX));
  // Memoised by content: a new array of the same ids would re-render every row.
  const order = JSON.stringify(ids);
  const items = useMemo((): string[] => JSON.parse(order), [order]);
  const onDragEnd: DndContextProps['onDragEnd'] = ({ active, over }) => {
    const [from, to] = [ids.indexOf(String(active.id)), ids.indexOf(String(over?.id))];
    if (from >= 0 && to >= 0 && from !== to) onMove(from, to);
  };
  return (
    <DndContext {...FIXED} sensors={sensors} onDragEnd={onDragEnd}>
      <SortableContext items={items} strategy={verticalListSortingStrategy}>
        <ul>{children}</ul>
      </SortableContext>
    </DndContext>
  );
}

/** A `fixed` row can't be dragged itself; others still pass it. */
export function SortableRow({
  id,
  fixed = false,
  className,
  children,
  ...row
}: ComponentProps<'li'> & { id: string; fixed?: boolean }) {
  const { setNodeRef, listeners, transform, transition, isDragging } = useSortable({
    id,
    disabled: { draggable: fixed },
  });
  return (
    <li
      {...row}
      {...listeners}
      ref={setNodeRef}
      data-dragging={isDragging || undefined}
      style={{ transform: transform ? `translateY(${transform.y}px)` : undefined, transition }}
      className={`group relative flex h-10 items-center gap-2 rounded-s pr-2 pl-1.5 hover:bg-hover/60 data-dragging:z-1 data-dragging:bg-hover data-dragging:shadow-float ${className ?? ''}`}
    >
      <span className={`grid size-5 shrink-0 cursor-grab place-items-center text-faint ${fixed ? 'invisible' : ''}`}>
        <DragIcon className="size-4" strokeWidth={3} />
      </span>
      {children}
    </li>
  );
}
