/*
 * Checks the picked image's type and size, stores the file, then saves the returned object key on
 * the guild. The guild is refreshed and success announced only once both requests have succeeded.
 */
import { answerOf, getErrorMessage } from '../../service/client.ts';
import { refreshGuild } from '../../service/guild/guild-queries.ts';
import { putApiGuildsById } from '../../service/operations/guilds.ts';
import { uploadStorageFile } from '../../service/pictures/upload.ts';
import { toast } from '../../service/window/toast-store.ts';

const TYPES = ['image/jpeg', 'image/png', 'image/webp'];
/**
 * In bytes: 10 × 1024 × 1024 = 10,485,760. The check is strict, so a file of exactly this size
 * passes.
 */
const LARGEST = 10 * 1024 * 1024;

/** Uploads the community home's cover. On failure it shows a toast and throws, so the cropper stays open. */
export async function uploadHomeCover(guildId: string, file: File): Promise<void> {
  if (!TYPES.includes(file.type)) {
    toast('error', '主页封面仅支持 JPG、PNG 或 WebP 图片');
    throw new Error('unsupported cover image type');
  }
  if (file.size > LARGEST) {
    toast('error', '主页封面不能超过 10MB');
    throw new Error('cover image too large');
  }
  try {
    const { objectKey } = await uploadStorageFile(file, 'guild');
    await answerOf(putApiGuildsById({ path: { id: guildId }, body: { home_cover_image: objectKey } }));
  } catch (error) {
    toast('error', getErrorMessage(error, '主页封面更新失败'));
    throw error;
  }
  // Outside the try, so a rejection here isn't reported as a failed update: the guild already has
  // its new cover.
  await refreshGuild(guildId);
  toast('success', '主页封面已更新');
}
