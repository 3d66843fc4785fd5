/*
 * Shows how far an update has come and offers a retry when it fails. The state comes from a hook
 * that follows the desktop updater; the page derives one rounded percentage from it for the ring,
 * the bar and the text. Version and notes have fallbacks, because the page is drawn before any
 * update information arrives.
 */
import { Button } from '../../kit/controls/button.tsx';
import { ExternalIcon } from '../../kit/display/icons.ts';
import { ProgressBar } from '../../kit/display/progress-bar.tsx';
import { Tag } from '../../kit/display/tag.tsx';
import { desktop } from '../../service/desktop.ts';
import { settings } from '../../service/settings.ts';
import { openHttpLink } from '../../service/window/links.ts';
import { LoginFrame } from '../login/login-frame.tsx';
import { type Update, useUpdate } from './use-update.ts';

/**
 * Has no text for 'error', which the page handles first by showing the failure's own message.
 */
const STATUS = {
  checking: '正在检查更新...',
  latest: '当前已是最新版本',
  available: '发现新版本，准备下载...',
  progress: '正在下载更新...',
  downloaded: '下载完成，正在安装并重启...',
};
/**
 * Shown when the release notes are missing or blank. The line break survives because the paragraph
 * uses whitespace-pre-line.
 */
const NOTES = '功能优化：\n1、重点优化了性能和用户体验，提升了使用的流畅度';

/**
 * Uses decimal megabytes: 2,500,000 bytes give "2.5 MB".
 */
const megabytes = (bytes: number) => `${(bytes / 1e6).toFixed(1)} MB`;

/** Shows the update's progress, on the same background as the login. */
export default function UpdaterPage() {
  const update = useUpdate();
  const { status, info, progress } = update;
  // Stays 0 until the first progress arrives; 42.6 becomes 43.
  const percent = Math.round(progress?.percent ?? 0);

  return (
    <LoginFrame>
      <SoundRing percent={percent} />
      <h1 className="text-lead text-muted">最新版本：</h1>
      <p className="flex flex-wrap items-center gap-x-3">
        <span className={`text-hero font-semibold ${info?.version ? '' : 'text-faint'}`}>{info?.version || '—'}</span>
        <Tag tone="quiet">当前版本：{info?.currentVersion ?? '—'}</Tag>
      </p>
      <h2 className="mt-6 mb-2 text-lead font-semibold">更新内容：</h2>
      <p className="min-h-0 grow overflow-y-auto whitespace-pre-line text-muted select-text">
        {info?.releaseNotes?.trim() || NOTES}
      </p>
      <div className="mt-4 h-24 shrink-0">
        <ProgressBar label="更新下载进度" percent={percent} />
        {status === 'error' ? (
          <Failure update={update} />
        ) : (
          <p role="status" className="mt-3 flex justify-between text-note">
            {STATUS[status]}
            {status === 'progress' && progress && (
              <span className="text-muted tabular-nums">
                {percent}%{progress.bytesPerSecond > 0 && ` · ${megabytes(progress.bytesPerSecond)}/s`}
              </span>
            )}
          </p>
        )}
      </div>
      <Button look="ghost" size="s" onClick={() => openHttpLink(settings.WEBSITE_URL)}>
        遇到更新问题? 前往官网下载完整安装包
        <ExternalIcon />
      </Button>
    </LoginFrame>
  );
}

function Failure({ update: { message, installable } }: { update: Update }) {
  // Once the update is downloaded, only the installation is repeated; before that, the retry
  // starts over with a check.
  const retry = () => (installable ? desktop.updater?.installDownloadedUpdate() : desktop.updater?.checkForUpdates());
  return (
    <div className="mt-3 flex items-start justify-between gap-3">
      <p role="alert" className="line-clamp-3 text-note wrap-anywhere text-danger-text select-text">
        {message}
      </p>
      <Button look="primary" size="s" onClick={retry}>
        重试
      </Button>
    </div>
  );
}

/** A progress ring, drawn over the first sound ring of the background picture. */
function SoundRing({ percent }: { percent: number }) {
  if (!desktop.ipc) return null;
  // A pathLength of 100 lets the percentage serve directly as the dash length: 25 draws a quarter
  // of the ring, and the gap of 100 keeps the dash from repeating. Circles start at three o'clock,
  // so the drawn arc is turned back by 90 degrees to begin at the top.
  const ring = { cx: 290, cy: 340, r: 96, fill: 'none', pathLength: 100 };
  return (
    <svg aria-hidden="true" width="880" height="600" className="pointer-events-none fixed inset-0">
      <circle {...ring} strokeWidth="5" className="stroke-window/80" />
      <circle
        {...ring}
        strokeWidth="5"
        strokeDasharray={`${percent} 100`}
        transform="rotate(-90 290 340)"
        className="stroke-accent transition-[stroke-dasharray] duration-500"
      />
    </svg>
  );
}
