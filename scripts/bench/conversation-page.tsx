// A benchmark page with a very long conversation.
import { QueryClientProvider } from '@tanstack/react-query';
import { createRoot } from 'react-dom/client';
import { conversation, manyRows, say } from '../../ui/app/gallery/messages-gallery.tsx';
import { sleep } from '../../ui/kit/flow.ts';
import { type Router, RouterProvider } from '../../ui/kit/router.ts';
import { MessageList } from '../../ui/messaging/messages/message-list.tsx';
import { queryClient } from '../../ui/service/query-client.ts';

const count = { drawn: 0 };
const { log, hear } = conversation(manyRows(5000), true);
/** Called each time a row renders. */
const bubble = () => {
  count.drawn += 1;
  return {};
};

const root = document.body.appendChild(document.createElement('div'));
root.id = 'root';
createRoot(root).render(
  <RouterProvider value={{} as Router}>
    <QueryClientProvider client={queryClient}>
      <div className="flex h-full flex-col bg-page">
        <MessageList log={log} bubble={bubble} onReply={() => {}} />
      </div>
    </QueryClientProvider>
  </RouterProvider>,
);
log.open();

const frame = () => new Promise<void>((resolve) => requestAnimationFrame(() => setTimeout(resolve)));

/** The message log delivers live rows in batches. */
const settled = () => sleep(150).then(frame);

Object.assign(globalThis, {
  count,
  async hearOne() {
    hear(say(2, 0, '再来一把？'));
    await settled();
  },
  /** A hidden window keeps its page up to date but lays nothing out and paints nothing. */
  async showAgain() {
    root.style.contentVisibility = 'hidden';
    for (let heard = 0; heard < 20; heard += 1) hear(say(heard % 4, 0, `**等我**五分钟 ${heard}`));
    await settled();
    const start = performance.now();
    root.style.contentVisibility = '';
    await frame();
    return performance.now() - start;
  },
});
