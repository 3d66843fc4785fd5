/*
 * Wraps the kit's Dialog in the fixed width, height limit and backdrop that the team dialogs
 * share, passing the remaining props through.
 */
import { Dialog, type DialogProps } from '../../kit/layers/dialog.tsx';

interface TeamDialogProps extends Pick<DialogProps, 'title' | 'onClose' | 'footer' | 'children'> {
  description: string;
  /** Shown to the left of the footer's buttons. */
  footnote?: string;
}

/**
 * The footnote needs a footer: without one, neither is drawn.
 */
export function TeamDialog({ description, footnote, footer, ...dialog }: TeamDialogProps) {
  return (
    <Dialog
      {...dialog}
      focusClose
      subtitle={description}
      width={580}
      className="max-h-[calc(100vh-48px)]"
      backdropClassName="backdrop-blur-xs"
      footer={
        footer && (
          <>
            <p className="grow self-center text-hint text-faint">{footnote}</p>
            {footer}
          </>
        )
      }
    />
  );
}
