/*
 * Renders the head of a companion's profile: avatar, name, presence, id, and the buttons for
 * reporting and sharing. A press on share runs `shareCompanion`, whose returned text goes into the
 * status line, so the clipboard and the system share sheet report their outcome in the same place.
 * The report button only opens the modal, which receives the same id that the page shows.
 */
import { useState } from 'react';
import { copyTextToClipboard } from '../../kit/clipboard.ts';
import { Button } from '../../kit/controls/button.tsx';
import { FlagIcon, ShareIcon } from '../../kit/display/icons.ts';
import { Picture } from '../../kit/display/picture.tsx';
import { Tag } from '../../kit/display/tag.tsx';
import { buildCompanionShareUrl } from '../../messaging/formats/companion-share.ts';
import { ReportReasonModal } from '../../messaging/people/report-reason-modal.tsx';
import type { CompanionPerson } from '../../service/companion/companion-person.ts';
import { GenderSign } from '../../service/people/gender-sign.tsx';
import { DEFAULT_USER_AVATAR } from '../../service/pictures/cdn-url.ts';
import { presenceLabel } from './person-marks.tsx';

const SHARE_FAILED = '分享失败，请重试';

/** Returns the message to show. */
async function shareCompanion({ id, name }: CompanionPerson): Promise<string> {
  const url = buildCompanionShareUrl(id);
  // Without a link the share ends here, before the clipboard or the share sheet is touched.
  if (!url) return '暂时无法生成分享链接';
  // The clipboard comes first wherever the browser exposes it, and the share sheet is tried only
  // where it does not, as in an insecure context. A failed copy returns the failure text and does
  // not fall through to the sheet.
  if (navigator.clipboard)
    return (await copyTextToClipboard(url)) ? '链接已复制，发送到文字频道即可分享' : SHARE_FAILED;
  if (!navigator.share) return '当前环境不支持分享';
  try {
    await navigator.share({ title: `${name} · ZOVO陪玩`, text: `查看${name}的陪玩服务`, url });
    return '';
  } catch (error) {
    // `navigator.share` rejects with an AbortError when the user dismisses the sheet. That is a
    // choice and not a failure, so the empty string leaves the status line blank. `Object(error)`
    // keeps the property read from throwing even if the rejection value is null or undefined.
    return Object(error).name === 'AbortError' ? '' : SHARE_FAILED;
  }
}

export function CompanionHero({ person }: { person: CompanionPerson }) {
  const [reporting, setReporting] = useState(false);
  const [shareMessage, setShareMessage] = useState('');
  // An empty `userId` falls back to the record's own id. The visible ID and the report target both
  // use this value, so a user who quotes the ID names the same person as the report.
  const shownId = person.userId || String(person.id);
  const share = async () => {
    // Clears the previous result first, so that it does not stand there as the outcome of the new
    // share while that is still pending.
    setShareMessage('');
    setShareMessage(await shareCompanion(person));
  };
  return (
    <section aria-label="战友资料" className="flex items-center gap-4">
      <div className="relative shrink-0">
        <Picture src={person.avatar} fallback={DEFAULT_USER_AVATAR} className="size-18 rounded-full object-cover" />
        {person.accepting && (
          <span
            role="img"
            aria-label="接单中"
            className="absolute right-0 bottom-0 size-5 rounded-full border-3 border-page bg-success"
          />
        )}
      </div>
      <div className="grid min-w-0 grow grid-cols-[minmax(0,1fr)_auto] items-center gap-x-3">
        <div className="flex items-center gap-2">
          <h3 className="truncate text-title font-semibold">{person.name}</h3>
          <GenderSign gender={person.gender} />
          <Tag tone={person.accepting ? 'success' : 'quiet'}>{presenceLabel(person)}</Tag>
        </div>
        <div className="flex gap-1">
          <Button look="ghost" size="s" onClick={() => setReporting(true)}>
            <FlagIcon />
            举报
          </Button>
          <Button size="s" onClick={share}>
            <ShareIcon />
            分享
          </Button>
        </div>
        <div className="col-span-2 mt-1 flex items-baseline justify-between">
          <p className="text-note text-muted select-text">ID {shownId}</p>
          <p role="status" className="text-hint text-accent">
            {shareMessage}
          </p>
        </div>
      </div>
      <ReportReasonModal
        open={reporting}
        onClose={() => setReporting(false)}
        target={{ type: 'user', id: shownId }}
        context={{ source: 'companion_service_profile', coach_id: person.id }}
      />
    </section>
  );
}
