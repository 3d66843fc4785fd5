import { memo } from 'react';
import { Button } from '../../../kit/controls/button.tsx';
import { Picture } from '../../../kit/display/picture.tsx';
import { Tag } from '../../../kit/display/tag.tsx';
import { VirtualList } from '../../../kit/display/virtual-list.tsx';
import { isText } from '../../../kit/record.ts';
import { avatarUrl, DEFAULT_USER_AVATAR } from '../../../service/pictures/cdn-url.ts';
import type { Bounty } from '../bounty.ts';
import { BOUNTY_ACTIONS } from '../bounty-actions.ts';
import { type BountyApplication, BountyApplicationStatus, selectedApplicationId } from '../bounty-application.ts';
import { BountyContactButton } from './bounty-contact-button.tsx';

interface ApplicantListProps {
  bounty: Bounty;
  applications: BountyApplication[];
  /** Labels the buttons of applicants who weren't chosen with "未被选中". */
  tellsOutcome?: boolean;
  /** Set for the publisher, who also sees the applicants' messages. */
  choice?: {
    enabled: boolean;
    running: boolean;
    onSelect: (applicationId: number) => void;
    /** Called before the chat with an applicant opens. */
    onContact: () => void;
  };
}

interface ApplicantProps {
  application: BountyApplication;
  selected: boolean;
  withMessage: boolean;
}

const Applicant = memo(function Applicant({ application, selected, withMessage }: ApplicantProps) {
  const { user_id, nickname, avatar, credit_score, message } = application;
  return (
    <>
      <Picture
        src={avatarUrl(avatar)}
        fallback={DEFAULT_USER_AVATAR}
        decoding="async"
        className="size-9 shrink-0 rounded-full bg-hover object-cover"
      />
      <div className="min-w-0 grow">
        <div className="flex items-center gap-2">
          <b className="truncate font-medium">{nickname || `用户 ${user_id}`}</b>
          {credit_score !== undefined && <span className="shrink-0 text-hint text-muted">信用分 {credit_score}</span>}
          {selected && <Tag>已选定</Tag>}
        </div>
        {withMessage && isText(message) && (
          <p className="text-note text-muted wrap-anywhere select-text">报名留言：{message}</p>
        )}
      </div>
    </>
  );
});

export function ApplicantList({ bounty, applications, tellsOutcome, choice }: ApplicantListProps) {
  if (applications.length === 0) return null;
  const selectedId = selectedApplicationId(bounty, applications);

  const labelOf = ({ id, status }: BountyApplication) => {
    if (id === selectedId) return '已选择此人';
    if (choice?.running) return BOUNTY_ACTIONS.select.busyLabel;
    return tellsOutcome && status === BountyApplicationStatus.NotChosen ? '未被选中' : BOUNTY_ACTIONS.select.label;
  };

  const row = (application: BountyApplication) => {
    const { id, status } = application;
    return (
      <div className="py-0.75">
        <div
          className={`flex min-h-15 items-center gap-3 rounded-s px-3 py-2 ${id === selectedId ? 'bg-accent/8' : 'bg-page'}`}
        >
          <Applicant application={application} selected={id === selectedId} withMessage={choice !== undefined} />
          {choice && (
            <>
              <BountyContactButton taskId={bounty.id} applicationId={id} onClose={choice.onContact} />
              <Button
                size="s"
                ignoreDoubleClick
                disabled={!choice.enabled || selectedId !== undefined || status !== BountyApplicationStatus.Pending}
                onClick={() => choice.onSelect(id)}
                // No transition: every refetch disables all these buttons, and each fade would get its own layer.
                className="w-26 transition-none"
              >
                {labelOf(application)}
              </Button>
            </>
          )}
        </div>
      </div>
    );
  };

  return (
    <VirtualList
      label="报名者"
      items={applications}
      itemKey={({ id }) => id}
      rowHeight={66}
      overscan={1}
      inline
      // Moving the focus scrolls its button clear of what sticks to the dialog's bottom.
      className="-my-0.75 **:scroll-mb-50"
    >
      {row}
    </VirtualList>
  );
}
