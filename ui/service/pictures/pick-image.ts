import { desktop } from '../desktop.ts';

/** Lets the user choose an image file; undefined if cancelled. */
export async function pickImage(accept = 'image/*'): Promise<File | undefined> {
  if (!desktop.imageDialog) return pickFile(accept);
  const picked = await desktop.imageDialog.openImage();
  return picked ? fileOf(picked.dataUrl, picked.name) : undefined;
}

/** Decodes a Base64 data URL into a file. */
function fileOf(dataUrl: string, name: string): File {
  const comma = dataUrl.indexOf(',');
  const type = /:([^;]+);/.exec(dataUrl.slice(0, comma))?.[1] ?? 'image/png';
  const bytes = Uint8Array.from(atob(dataUrl.slice(comma + 1)), (byte) => byte.charCodeAt(0));
  return new File([bytes], name || 'avatar.png', { type });
}

export const pickFile = async (accept = ''): Promise<File | undefined> => (await pickFiles(accept, false))[0];

/** Picks any files. Uses a new input each time, so that the same file can be chosen again. */
export function pickFiles(accept = '', multiple = true): Promise<File[]> {
  const input = Object.assign(document.createElement('input'), { type: 'file', accept, multiple });
  return new Promise((resolve) => {
    input.onchange = () => resolve([...(input.files ?? [])]);
    input.oncancel = () => resolve([]);
    input.click();
  });
}
