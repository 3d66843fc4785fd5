/*
 * Shows the message composer in several configurations side by side, each one usable. An entry of
 * `examples` supplies the props, `Example` adds state for the draft, the reply and the last sent
 * item, and `ChatInputArea` reports back through callbacks. Nothing is sent to a conversation: a
 * sent message is just rendered above its composer, and uploads are simulated by `upload`.
 */
import { QueryClient, QueryClientProvider } from '@tanstack/react-query';
import { type ReactNode, useState } from 'react';
import { sleep } from '../../kit/flow.ts';
import { useRoute } from '../../kit/router.ts';
import { ChatInputArea, type ChatInputAreaProps } from '../../messaging/composer/chat-input-area.tsx';
import { MessageText } from '../../messaging/messages/message-text.tsx';
import { saveGameId } from '../../service/preferences/game-ids.ts';
import { ToastHost } from '../../service/window/toast-host.tsx';

const client = new QueryClient();
const reply = { id: '1', name: '橘子汽水', content: '今晚八点半五排，还差一个辅助，会开团的来，输了请大家喝奶茶' };
/**
 * Each successful upload yields this same picture, whatever file was chosen.
 */
const picture = `${location.origin}/images/logo.webp`;

/** Takes two seconds; a picture called "fail.png" fails. */
async function upload(file: File): Promise<string> {
  // The wait comes before the name check, so a failure also shows the uploading state first.
  await sleep(2000);
  if (file.name === 'fail.png') throw new Error('上传地址无效');
  return picture;
}

// Runs when the module loads, so the game ID is stored before a composer renders.
saveGameId({ gameId: 1, gameName: '英雄联盟', value: '夜航船#2046' });

/**
 * Titles must be unique: they serve as React keys and as the values that `?only=` is compared
 * with.
 */
const examples: ExampleProps[] = [
  { title: '频道', placeholder: '给 闲聊大厅 发消息' },
  { title: '写了一半', text: '**八点半**别迟到，来 https://zovo.example/i/abc123' },
  { title: '回复', replyTo: reply },
  { title: '陪玩私信', variant: 'companion' },
  { title: '不能发言', disabled: true, disabledText: '你的身份组无法在该频道发言' },
  { title: '只有文字', onImageUpload: undefined, onImageSelect: undefined, onFileSelect: undefined },
];

/** The composer in each state, below its last sent message. `?only=频道` shows a single one. */
export default function ComposerGallery() {
  const { only } = useRoute().values;
  return (
    <QueryClientProvider client={client}>
      <main className="grid h-full grid-cols-2 content-end-safe gap-x-8 gap-y-7 overflow-y-auto bg-page px-8 py-7">
        {examples.map((example) => (!only || example.title === only) && <Example key={example.title} {...example} />)}
      </main>
      <ToastHost />
    </QueryClientProvider>
  );
}

interface ExampleProps extends Partial<ChatInputAreaProps> {
  title: string;
  text?: string;
}

/**
 * `area` is spread last onto `ChatInputArea`, so an example overrides the defaults set here. An
 * explicit `undefined` counts too, which is how the text-only example drops the upload and file
 * handlers.
 */
function Example({
  title,
  text = '',
  replyTo,
  ...area
}: { title: string; text?: string } & Partial<ChatInputAreaProps>) {
  const [value, setValue] = useState(text);
  // The prop is only the starting value; cancelling or sending clears this copy.
  const [reply, setReply] = useState(replyTo);
  const [sent, setSent] = useState<ReactNode>();
  return (
    <section aria-label={title} className="flex min-w-0 flex-col justify-end gap-2">
      <h2 className="text-note text-faint">{title}</h2>
      <output>{sent}</output>
      <ChatInputArea
        value={value}
        onChange={setValue}
        onSend={(given) => {
          // `given` is text passed directly by the composer; without it the draft is sent. A
          // message of blanks is ignored.
          const message = (given ?? value).trim();
          if (!message) return;
          setSent(<MessageText text={message} onPreview={() => {}} />);
          // Text passed directly leaves the draft alone, so something half written survives.
          if (given === undefined) setValue('');
          setReply(undefined);
        }}
        replyTo={reply}
        onCancelReply={() => setReply(undefined)}
        onImageUpload={upload}
        onImageSelect={({ name }) => setSent(`图片 ${name}`)}
        onFileSelect={({ name }) => setSent(`文件 ${name}`)}
        {...area}
      />
    </section>
  );
}
