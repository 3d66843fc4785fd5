/** Compresses still images to WebP, sized for their purpose; animated images are uploaded unchanged. */

interface Preset {
  /** Longest side in pixels. */
  side: number;
  bytes: number;
  quality: number;
}

const small: Preset = { side: 1024, bytes: 512 * 1024, quality: 0.84 };
const wide: Preset = { side: 2400, bytes: 1024 * 1024, quality: 0.82 };
const other: Preset = { side: 2048, bytes: 1200 * 1024, quality: 0.8 };

const IMAGE_COMPRESSION_PRESETS: Record<string, Preset> = {
  avatar: small,
  club_logo: small,
  sticker: small,
  banner: wide,
  ad: wide,
  guild: wide,
  community: wide,
  game: wide,
  shop: wide,
};

/** The file itself, or a smaller WebP file in its place. */
export async function compressImageForUpload(file: File, fileType: string): Promise<File> {
  if (!/^image\/(jpeg|png|webp|bmp)$/i.test(file.type) || (await isAnimated(file))) return file;
  const preset = IMAGE_COMPRESSION_PRESETS[fileType] ?? other;
  const image = await createImageBitmap(file).catch((cause) => {
    throw new Error('无法读取图片', { cause });
  });
  try {
    const scale = Math.min(1, preset.side / Math.max(image.width, image.height));
    if (scale === 1 && file.size < 160 * 1024) return file;
    const result = await encode(image, scale, preset);
    if (scale === 1 && result.size >= file.size * 0.95) return file;
    const name = file.name.replace(/(?<=.)\.[^.]*$/, '');
    return new File([result], `${name}.webp`, { type: 'image/webp', lastModified: file.lastModified });
  } finally {
    image.close();
  }
}

/** Lowers the quality, then the size, until the picture fits; after six attempts the last result is used. */
async function encode(image: ImageBitmap, scale: number, { bytes, quality }: Preset): Promise<Blob> {
  let [width, height] = [image.width * scale, image.height * scale].map(toPixels) as [number, number];
  for (let attempt = 1; ; attempt += 1) {
    const result = await draw(image, width, height, quality);
    if (result.size <= bytes || attempt === 6) return result;
    if (quality > 0.62) quality -= 0.07;
    else [width, height] = [toPixels(width * 0.85), toPixels(height * 0.85)];
  }
}

const toPixels = (length: number) => Math.max(1, Math.round(length));

async function draw(image: ImageBitmap, width: number, height: number, quality: number): Promise<Blob> {
  const canvas = new OffscreenCanvas(width, height);
  const context = canvas.getContext('2d');
  if (!context) throw new Error('浏览器不支持图片压缩');
  context.imageSmoothingQuality = 'high';
  context.drawImage(image, 0, 0, width, height);
  try {
    return await canvas.convertToBlob({ type: 'image/webp', quality });
  } catch (cause) {
    throw new Error('图片压缩失败', { cause });
  } finally {
    // Free the canvas memory now, without waiting for garbage collection.
    canvas.width = 1;
    canvas.height = 1;
  }
}

/** Scans the chunks in the first 128 KiB of a PNG or WebP file. */
async function isAnimated(file: Blob): Promise<boolean> {
  const head = new DataView(await file.slice(0, 128 * 1024).arrayBuffer());
  const code = (at: number) => String.fromCharCode(...new Uint8Array(head.buffer, at, 4));
  if (/png$/i.test(file.type)) {
    for (let at = 8; at + 12 <= head.byteLength; at += head.getUint32(at) + 12) {
      if (code(at + 4) === 'acTL') return true;
      if (code(at + 4) === 'IDAT') return false;
    }
  }
  if (/webp$/i.test(file.type) && head.byteLength >= 20 && code(0) === 'RIFF' && code(8) === 'WEBP') {
    for (let at = 12; at + 8 <= head.byteLength; ) {
      const size = head.getUint32(at + 4, true);
      if (['ANIM', 'ANMF'].includes(code(at))) return true;
      if (code(at) === 'VP8X' && at + 8 < head.byteLength && head.getUint8(at + 8) & 0x02) return true;
      // Chunks are padded to even offsets.
      at += 8 + size + (size % 2);
    }
  }
  return false;
}
