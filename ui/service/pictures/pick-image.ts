import { desktop } from '../desktop.ts';
import { toast } from '../window/toast-store.ts';
import { dataUrlOf, fileOf } from './data-url.ts';

/** Lets the user choose an image file; undefined if cancelled. */
export async function pickImage(accept = 'image/*'): Promise<File | undefined> {
  if (!desktop.imageDialog) return pickFile(accept);
  const picked = await desktop.imageDialog.openImage();
  return picked ? (await withoutSvg([fileOf(picked.dataUrl, picked.name)]))[0] : undefined;
}

export const pickFile = async (accept = ''): Promise<File | undefined> => (await pickFiles(accept, false))[0];

/** Picks any files; with pictures among `accept`, each SVG comes as a PNG. */
export async function pickFiles(accept = '', multiple = true): Promise<File[]> {
  const files = await chooseFiles(accept, multiple);
  return /image\/(\*|svg)/.test(accept) ? withoutSvg(files) : files;
}

/**
 * Resolves as soon as the user has chosen, with the files as they are: pictures must still go through `withoutSvg`. Uses
 * a new input each time, so that the same file can be chosen again.
 */
export function chooseFiles(accept: string, multiple: boolean): Promise<File[]> {
  const input = Object.assign(document.createElement('input'), { type: 'file', accept, multiple });
  return new Promise((resolve) => {
    input.onchange = () => resolve([...(input.files ?? [])]);
    input.oncancel = () => resolve([]);
    input.click();
  });
}

/**
 * Pictures to show, send or upload, each SVG as a PNG: no window draws an SVG from outside, and the chat accepts none.
 * If one can't be drawn, there is a toast and no picture.
 */
export async function withoutSvg(pictures: readonly File[]): Promise<File[]> {
  const bitmaps: File[] = [];
  try {
    for (const picture of pictures) bitmaps.push(await bitmapOf(picture));
    return bitmaps;
  } catch (error) {
    console.warn('[Pictures] SVG 转换失败:', error);
    toast('error', '无法读取图片');
    return [];
  }
}

async function bitmapOf(picture: File): Promise<File> {
  const [, name = picture.name] = /^(.*)\.svgz?$/i.exec(picture.name) ?? [];
  if (picture.type !== 'image/svg+xml' && name === picture.name) return picture;
  // Only the main process can stop a drawing that takes too long.
  if (!desktop.pictures) throw new Error('只有客户端可以转换 SVG');
  const svg = await dataUrlOf(new Blob([picture], { type: 'image/svg+xml' }));
  return fileOf(await desktop.pictures.drawSvg(svg), `${name}.png`);
}
