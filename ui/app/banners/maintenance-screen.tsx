/*
 * Renders a full-window alert dialog from an untyped settings record and mounts it through a
 * portal. The title, used for both the heading and the accessible name, and the message go through
 * getRuntimeText with a built-in fallback, so an incomplete record still gives a readable screen.
 * The login hint needs allow_login to be exactly true; a string such as "true" doesn't show it.
 */
import { useRef } from 'react';
import { createPortal } from 'react-dom';
import { Picture } from '../../kit/display/picture.tsx';
import { Wordmark } from '../../kit/display/wordmark.tsx';
import { useLayer } from '../../kit/layers/layer.ts';
import type { UnknownRecord } from '../../kit/record.ts';
import { getRuntimeText } from '../../service/runtime-config.ts';
import { WindowButtons } from '../../service/window/window-buttons.tsx';

/** Covers the page during service maintenance; the window can still be moved and closed. */
export function MaintenanceScreen({ title, message, allow_login }: UnknownRecord) {
  const screen = useRef<HTMLDivElement>(null);
  // The component has no open state and passes no close callback, so the screen goes away only
  // when its parent stops rendering it.
  useLayer(screen, {});
  // Appended to the body: above dialogs that are already open, below a later close confirmation.
  return createPortal(
    <div
      ref={screen}
      role="alertdialog"
      aria-modal="true"
      aria-label={getRuntimeText(title, '系统维护中')}
      tabIndex={-1}
      className="fixed inset-0 z-50 flex flex-col bg-window outline-none"
    >
      <header className="flex h-12 shrink-0 items-center justify-between pr-3 pl-5 [app-region:drag]">
        <Wordmark />
        <WindowButtons maximizable />
      </header>
      <div className="flex min-h-0 grow flex-col items-center justify-center px-8 pb-20 text-center">
        <Picture src="/images/maintenance.svg" className="w-120 max-w-full" />
        <h1 className="mt-5 text-hero font-bold">{getRuntimeText(title, '系统维护中')}</h1>
        <p className="mt-3 max-w-140 text-lead wrap-anywhere whitespace-pre-wrap text-muted">
          {getRuntimeText(message, '服务正在维护，请稍后再试。')}
        </p>
        {allow_login === true && <p className="mt-6 text-note text-faint">登录和账号安全相关功能仍可用。</p>}
      </div>
    </div>,
    document.body,
  );
}
