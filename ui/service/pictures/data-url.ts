/** Decodes a Base64 data URL into a file. */
export function fileOf(dataUrl: string, name: string): File {
  const comma = dataUrl.indexOf(',');
  // Takes `image/png` from `data:image/png;base64,AAAA`; a header without a type before a
  // semicolon falls back to PNG.
  const type = /:([^;]+);/.exec(dataUrl.slice(0, comma))?.[1] ?? 'image/png';
  // `atob` returns one character per byte, with codes from 0 to 255.
  const bytes = Uint8Array.from(atob(dataUrl.slice(comma + 1)), (byte) => byte.charCodeAt(0));
  return new File([bytes], name || 'avatar.png', { type });
}

export const dataUrlOf = (content: Blob): Promise<string> =>
  new Promise((resolve, reject) => {
    const reader = new FileReader();
    reader.onload = () => resolve(String(reader.result));
    reader.onerror = () => reject(reader.error);
    reader.readAsDataURL(content);
  });
