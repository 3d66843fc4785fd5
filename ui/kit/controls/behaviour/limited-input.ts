import { type CompositionEvent, useRef } from 'react';

/**
 * Limits the text of a `Field`, except during IME composition. `<Field value={text}
 * {...useLimitedInput(limitNicknameCharacters, setText)} />`
 */
export function useLimitedInput(limit: (text: string) => string, onChange: (text: string) => void) {
  const composing = useRef(false);
  return {
    onChange: (text: string) => onChange(composing.current ? text : limit(text)),
    onCompositionStart() {
      composing.current = true;
    },
    onCompositionEnd({ currentTarget }: CompositionEvent<HTMLInputElement | HTMLTextAreaElement>) {
      composing.current = false;
      onChange(limit(currentTarget.value));
    },
  };
}
