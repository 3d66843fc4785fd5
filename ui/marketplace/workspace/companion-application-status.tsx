import { CloseIcon, MoreIcon } from '../../kit/display/icons.ts';
import { type CompanionProfile, money } from '../../service/companion/companion.ts';
import { serviceOptions } from '../../service/companion/game-profiles.ts';
import { ApplicationOutcome } from '../onboarding/application-outcome.tsx';

const UNDER_REVIEW = {
  tone: 'warning',
  mark: <MoreIcon />,
  heading: '入驻资料审核中',
  text: '平台会在审核完成后通知你。审核通过后即可开启接单。',
} as const;

const UNAVAILABLE = {
  tone: 'danger',
  mark: <CloseIcon />,
  heading: '暂时无法提供陪玩服务',
  text: '当前账号状态不可接单，如有疑问请联系平台客服。',
} as const;

interface CompanionApplicationStatusProps {
  profile: CompanionProfile;
  onClose: () => void;
}

/** For a companion who isn't approved. */
export function CompanionApplicationStatus({ profile, onClose }: CompanionApplicationStatusProps) {
  return (
    <ApplicationOutcome
      {...(profile.status === 0 ? UNDER_REVIEW : UNAVAILABLE)}
      facts={[
        ['当前游戏：', serviceOptions(profile.game).join(' / ') || '待填写'],
        ['服务方向：', profile.service_type || '待填写'],
        ['参考时薪：', `¥${money(profile.price_hour)}`],
      ]}
      onClose={onClose}
    />
  );
}
