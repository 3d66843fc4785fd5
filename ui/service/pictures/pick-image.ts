import { desktop } from '../desktop.ts';

/** Lets the user choose a picture from the disk; nothing when they don't. */
export async function pickImage(accept = 'image/*'): Promise<File | undefined> {
  if (!desktop.imageDialog) return pickFile(accept);
  const picked = await desktop.imageDialog.openImage();
  return picked ? fileOf(picked.dataUrl, picked.name) : undefined;
}

/** What a data address holds, in Base64. */
function fileOf(dataUrl: string, name: string): File {
  const comma = dataUrl.indexOf(',');
  const type = /:([^;]+);/.exec(dataUrl.slice(0, comma))?.[1] ?? 'image/png';
  const bytes = Uint8Array.from(atob(dataUrl.slice(comma + 1)), (byte) => byte.charCodeAt(0));
  return new File([bytes], name || 'avatar.png', { type });
}

export const pickFile = async (accept = ''): Promise<File | undefined> => (await pickFiles(accept, false))[0];

/** Any files. A field of its own for each time, so that the same one can be chosen again. */
export function pickFiles(accept = '', multiple = true): Promise<File[]> {
  const input = Object.assign(document.createElement('input'), { type: 'file', accept, multiple });
  return new Promise((resolve) => {
    input.onchange = () => resolve([...(input.files ?? [])]);
    input.oncancel = () => resolve([]);
    input.click();
  });
}
