import { useState } from 'react';
import { Button } from '../../../kit/controls/button.tsx';
import { Field } from '../../../kit/controls/field.tsx';
import { Dialog } from '../../../kit/layers/dialog.tsx';

const START = 'https://';

/** Asks for a link's URL. `onAnswer` gets undefined when it is cancelled or left empty. */
export function LinkDialog({ onAnswer }: { onAnswer: (address?: string) => void }) {
  const [text, setText] = useState(START);
  // A URL pasted after the prefilled scheme may include its own scheme.
  const address = text.trim().replace(/^https:\/\/(?=https?:\/\/)/i, '');
  const confirm = () => onAnswer(address === START || address === '' ? undefined : address);
  return (
    <Dialog
      title="请输入链接地址"
      onClose={() => onAnswer()}
      footer={
        <>
          <Button onClick={() => onAnswer()}>取消</Button>
          <Button look="primary" onClick={confirm}>
            确定
          </Button>
        </>
      }
    >
      <form
        className="pt-2"
        onSubmit={(event) => {
          event.preventDefault();
          confirm();
        }}
      >
        <Field autoFocus aria-label="链接地址" spellCheck={false} value={text} onChange={setText} />
      </form>
    </Dialog>
  );
}
