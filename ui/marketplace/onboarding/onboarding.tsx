import { PlainView } from '../../kit/display/plain-view.tsx';

export interface OnboardingProps {
  onClose: () => void;
}

export function Onboarding(_: OnboardingProps) {
  return <PlainView title="陪玩入驻" />;
}
