import { Dialog, type DialogProps } from '../../kit/layers/dialog.tsx';

/** A dialog above the wizard. As the top layer, it alone receives Escape, Tab and pointer events. */
export function OnboardingDialog(dialog: DialogProps) {
  return <Dialog width={640} closeLabel={`关闭${dialog.title}`} {...dialog} />;
}
