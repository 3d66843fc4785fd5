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

/** Any file. A field of its own for each time, so that the same one can be chosen again. */
export function pickFile(accept = ''): Promise<File | undefined> {
  const input = Object.assign(document.createElement('input'), { type: 'file', accept });
  return new Promise((resolve) => {
    input.onchange = () => resolve(input.files?.[0]);
    input.oncancel = () => resolve(undefined);
    input.click();
  });
}
