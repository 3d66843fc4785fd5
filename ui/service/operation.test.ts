import { expect, it } from 'vitest';

it('every operation is declared under its own name', () => {
  const files = import.meta.glob<Record<string, { id?: string }>>('./operations/**/*.ts', { eager: true });
  const declared = Object.values(files).flatMap((file) => Object.entries(file).filter(([, { id }]) => id));
  expect(declared.filter(([name, { id }]) => name !== id)).toEqual([]);
});
