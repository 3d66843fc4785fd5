// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { pickFiles } from './pick-image.ts';

test.each([
  ['image/*', ['图.png', '动图.gif']],
  ['', ['图.svg', '动图.gif']],
])('of files picked as "%s", only pictures are rid of SVG', async (accept, names) => {
  vi.stubGlobal('pictures', { drawSvg: async () => 'data:image/png;base64,AAAA' });
  // The GIF has no content type; its name alone shows that it needs no conversion.
  const files = [new File(['<svg/>'], '图.svg', { type: 'image/svg+xml' }), new File(['GIF89a'], '动图.gif')];
  // Stands in for the file dialog. The event fires within `click`, so `chooseFiles` must have set
  // its handlers before.
  vi.spyOn(HTMLInputElement.prototype, 'click').mockImplementation(function (this: HTMLInputElement) {
    Object.defineProperty(this, 'files', { value: files });
    this.dispatchEvent(new Event('change'));
  });
  expect((await pickFiles(accept)).map(({ name }) => name)).toEqual(names);
});
