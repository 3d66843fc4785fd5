import { expect, it } from 'vitest';

it('all operations are declared, each under its own name', () => {
  const files = import.meta.glob<Record<string, { id?: string }>>('./operations/**/*.ts', { eager: true });
  const declared = Object.values(files).flatMap((file) => Object.entries(file).filter(([, { id }]) => id));
  expect(declared.filter(([name, { id }]) => name !== id)).toEqual([]);

  const counts = { get: 0, post: 0, put: 0, delete: 0, patch: 0 };
  for (const [name] of declared) counts[/^[a-z]+/.exec(name)?.[0] as keyof typeof counts] += 1;
  expect(counts).toEqual({ get: 128, post: 141, put: 44, delete: 36, patch: 6 });
});
