// For component tests: a React root, and the two things that they all do with a form.
import { act } from 'react';
import { createRoot, type Root } from 'react-dom/client';
import { onTestFinished } from 'vitest';

/** A root in the document that is driven with `act`, and is removed when the test ends. */
export function testRoot(page: HTMLElement = document.createElement('div')): Root {
  Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });
  const root = createRoot(document.body.appendChild(page));
  onTestFinished(async () => {
    await act(() => root.unmount());
    page.remove();
  });
  return root;
}

export const findButton = (text: string): HTMLButtonElement | undefined =>
  [...document.querySelectorAll('button')].find((button) => button.textContent === text);

/** Replaces a field's text. React ignores a plain assignment, so this uses the prototype's setter. */
export function typeInto(field: Element | null, text: string): void {
  if (!field) throw new Error('No such field');
  act(() => {
    Reflect.set(Object.getPrototypeOf(field), 'value', text, field);
    field.dispatchEvent(new Event('input', { bubbles: true }));
  });
}
