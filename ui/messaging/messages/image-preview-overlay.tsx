/*
 * Shows one picture over the whole window, in a portal on the document body, with zoom by key,
 * wheel, button or double-click and panning by drag. One view state holds zoom and offset and
 * feeds the picture's CSS transform. A drag starts on the picture, but moves and ends are handled
 * on the backdrop, so a pointer that outruns the picture keeps hold of it.
 */
import { type PointerEvent, useEffect, useEffectEvent, useRef, useState } from 'react';
import { createPortal } from 'react-dom';
import { clamp } from '../../kit/clamp.ts';
import { IconButton } from '../../kit/controls/icon-button.tsx';
import { CloseIcon, MinusIcon, PlusIcon, RefreshIcon } from '../../kit/display/icons.ts';
import { showWhileLoading } from '../../kit/display/large-pictures.ts';
import { Picture } from '../../kit/display/picture.tsx';
import { disposables } from '../../kit/disposables.ts';
import { Backdrop } from '../../kit/layers/backdrop.tsx';
import { useLayer } from '../../kit/layers/layer.ts';

interface ImagePreviewOverlayProps {
  src: string;
  alt?: string;
  onClose: () => void;
  /** The focus starts on the close button. */
  focusClose?: boolean;
}

/**
 * From 1, two steps down reach 0.5 and twelve steps up reach 4. Quarters are exact in binary, so
 * stepping back arrives at exactly 1 and the double-click test for zoom 1 holds.
 */
const [SMALLEST, LARGEST, STEP] = [0.5, 4, 0.25];

/** A full-window image preview with zoom and pan. */
export function ImagePreviewOverlay(preview: ImagePreviewOverlayProps) {
  // The key remounts the preview when the source changes, so a new picture doesn't inherit the old
  // zoom and offset.
  return createPortal(<Preview key={preview.src} {...preview} />, document.body);
}

const START = { zoom: 1, x: 0, y: 0 };

function Preview({ src, alt = '', onClose, focusClose }: ImagePreviewOverlayProps) {
  const panel = useRef<HTMLDivElement>(null);
  const [{ zoom, x, y }, setView] = useState(START);
  /** The pointer's position minus the picture's offset; undefined unless dragging. */
  const [grip, setGrip] = useState<{ x: number; y: number }>();
  useLayer(panel, { onEscape: onClose });

  // Works from the previous view, so several steps before the next render add up instead of
  // overwriting each other.
  const zoomBy = (steps: number) =>
    setView((view) => ({ ...view, zoom: clamp(view.zoom + steps * STEP, SMALLEST, LARGEST) }));
  const reset = () => setView(START);
  const onKeyDown = useEffectEvent(({ key }: KeyboardEvent) => {
    if (key === '+' || key === '=') zoomBy(1);
    if (key === '-') zoomBy(-1);
    if (key === '0') reset();
  });
  // Scrolling is prevented for sideways movement too, but only vertical movement zooms, by one
  // step per event whatever its distance.
  const onWheel = useEffectEvent((event: WheelEvent) => {
    event.preventDefault();
    if (event.deltaY !== 0) zoomBy(event.deltaY < 0 ? 1 : -1);
  });

  // The listeners are attached once, on mount. The effect events they call see the latest props
  // and state, so the empty dependency list is enough.
  useEffect(() => {
    const owned = disposables();
    owned.listen(window, 'keydown', (event) => onKeyDown(event));
    // React's wheel listeners are passive, so they can't prevent scrolling.
    if (panel.current) owned.listen(panel.current, 'wheel', (event) => onWheel(event), { passive: false });
    return owned.dispose;
  }, []);

  const drop = () => setGrip(undefined);
  // With the offset x at 20, a press at 300 stores a grip of 280; moving to 350 then sets x to 70,
  // so the picture travels the same 50 pixels as the pointer. The transform lists translate before
  // scale, which keeps the offset in window pixels at any zoom.
  const drag = (event: PointerEvent) => {
    if (grip) setView((view) => ({ ...view, x: event.clientX - grip.x, y: event.clientY - grip.y }));
  };
  const cursor = grip ? 'cursor-grabbing' : zoom > 1 ? 'cursor-grab' : 'cursor-zoom-in';

  return (
    <div ref={panel} role="dialog" aria-modal="true" aria-label="图片预览" tabIndex={-1}>
      <Backdrop
        onClose={onClose}
        onPointerMove={drag}
        onPointerUp={drop}
        onPointerLeave={drop}
        className="fixed inset-0 z-50 grid place-items-center overflow-hidden bg-black/85 transition-opacity duration-150 [app-region:no-drag] starting:opacity-0"
      >
        <Picture
          ref={showWhileLoading}
          src={src}
          loading="eager"
          alt={alt}
          onPointerDown={(event) => {
            // Only the main button drags, and only above the normal size.
            if (zoom > 1 && event.button === 0) setGrip({ x: event.clientX - x, y: event.clientY - y });
          }}
          onDoubleClick={() => (zoom === 1 ? setView({ ...START, zoom: 2 }) : reset())}
          style={{ transform: `translate(${x}px, ${y}px) scale(${zoom})` }}
          className={`max-h-[86vh] max-w-[86vw] select-none ${cursor} ${grip ? '' : 'transition-transform duration-120'}`}
        />
        <div className="fixed top-4 right-4 flex items-center gap-1 rounded-m bg-raised p-1 shadow-float">
          <IconButton label="缩小图片" disabled={zoom <= SMALLEST} onClick={() => zoomBy(-1)}>
            <MinusIcon />
          </IconButton>
          <span className="w-11 text-center text-hint text-muted tabular-nums">{Math.round(zoom * 100)}%</span>
          <IconButton label="放大图片" disabled={zoom >= LARGEST} onClick={() => zoomBy(1)}>
            <PlusIcon />
          </IconButton>
          <IconButton label="重置图片缩放" onClick={reset}>
            <RefreshIcon />
          </IconButton>
          <IconButton label="关闭图片预览" autoFocus={focusClose} onClick={onClose}>
            <CloseIcon />
          </IconButton>
        </div>
      </Backdrop>
    </div>
  );
}
