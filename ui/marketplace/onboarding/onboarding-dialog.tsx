import { Dialog, type DialogProps } from '../../kit/layers/dialog.tsx';

/** A dialog above the wizard. As the uppermost layer it alone gets Escape, Tab and the pointer. */
export function OnboardingDialog(dialog: DialogProps) {
  return <Dialog width={640} closeLabel={`关闭${dialog.title}`} {...dialog} />;
}
