/*
 * Draws the small marks beside a member's name: the relation to the university and the owner's
 * crown.
 */
import { Picture } from '../../../kit/display/picture.tsx';
import { Tag } from '../../../kit/display/tag.tsx';
import { Tooltip } from '../../../kit/layers/tooltip.tsx';

export const CROWN = '/images/home/icon-crown.svg';

export function UniversityRelationBadge({ relation }: { relation?: string }) {
  // An absent or unknown relation draws nothing, so callers can pass the field unchecked. Of the
  // two known values, only the local student gets the accent tone.
  const isLocal = relation === 'local_student';
  if (!isLocal && relation !== 'verified_guest') return null;
  const text = isLocal ? '本校学生' : '外校访客';
  return (
    <span title={text} className="flex">
      <Tag tone={isLocal ? 'accent' : 'quiet'} className="px-1">
        {text}
      </Tag>
    </span>
  );
}

export function OwnerCrownBadge({ className }: { className: string }) {
  return (
    <Tooltip label="服务器创建者" side="top">
      <Picture src={CROWN} alt="服务器创建者" tabIndex={0} className={`size-4 ${className}`} />
    </Tooltip>
  );
}
