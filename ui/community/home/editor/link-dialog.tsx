import { useState } from 'react';
import { Button } from '../../../kit/controls/button.tsx';
import { Field } from '../../../kit/controls/field.tsx';
import { Dialog } from '../../../kit/layers/dialog.tsx';

const START = 'https://';

/** Asks for a link's URL. `onAnswer` gets none when it is cancelled or left empty. */
export function LinkDialog({ onAnswer }: { onAnswer: (address?: string) => void }) {
  const [text, setText] = useState(START);
  // A URL pasted after the prefilled scheme may include its own scheme, and one typed in its place may have none.
  const typed = text.trim().replace(/^https:\/\//i, '');
  const hasScheme = /^([a-z][a-z\d+.-]*:\/\/|mailto:|tel:)/i.test(typed);
  const confirm = () => onAnswer(typed && (hasScheme ? typed : START + typed));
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
