/*
 * Shows the WeChat QR code and turns messages posted to this window into a result or an error for
 * the parent. A single effect first listens for messages and then mounts the code, with one abort
 * signal for both, so unmounting or a new config ends the attempt. Messages that
 * readWeChatCallback finds unrelated are dropped.
 */
import { useEffect, useEffectEvent } from 'react';
import { IconButton } from '../../kit/controls/icon-button.tsx';
import { ArrowLeftIcon, ChatsIcon } from '../../kit/display/icons.ts';
import { readWeChatCallback, showWeChatCode, type WeChatLoginConfig, type WeChatLoginResult } from './wechat.ts';

const CONTAINER = 'wechat-login-container';

interface WeChatLoginEmbedProps {
  config: WeChatLoginConfig;
  onBack: () => void;
  onResult: (result: WeChatLoginResult) => void;
  onError: (text: string) => void;
}

/** The WeChat QR code. */
export function WeChatLoginEmbed({ config, onBack, ...on }: WeChatLoginEmbedProps) {
  // An effect event calls the latest onError without being a dependency, so a parent that passes
  // new functions on each render doesn't cause the QR code to be mounted again.
  const fail = useEffectEvent(on.onError);
  const onMessage = useEffectEvent((event: MessageEvent) => {
    const callback = readWeChatCallback(event, config);
    if (!callback) return;
    if ('error' in callback) on.onError(callback.error);
    else on.onResult(callback.result);
  });

  useEffect(() => {
    const left = new AbortController();
    addEventListener('message', onMessage, { signal: left.signal });
    // An abort during loading also rejects, through throwIfAborted, and leaving the form must not
    // be reported as a loading failure.
    showWeChatCode(CONTAINER, config, left.signal).catch(() => {
      if (!left.signal.aborted) fail('微信登录组件加载失败');
    });
    return () => left.abort();
  }, [config]);

  return (
    <>
      <IconButton label="返回" look="filled" tip={false} round className="self-start" onClick={onBack}>
        <ArrowLeftIcon />
      </IconButton>
      <p className="mt-2 flex items-center justify-center gap-2 text-lead">
        <ChatsIcon className="text-success" />
        使用微信扫一扫登录
      </p>
      <p className="text-center text-muted">「ZOVO」</p>
      <div className="mx-auto mt-4 h-90 w-75 overflow-hidden">
        <div id={CONTAINER} className="h-100 w-75" />
      </div>
    </>
  );
}
