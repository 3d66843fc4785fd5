// Uploads: single-use presigned URLs, and the stored files by key.
import { randomUUID } from 'node:crypto';
import { group, Refusal } from '../api.ts';
import { toBitmap } from '../art/bitmap.ts';
import { drawFrames } from '../art/picture.ts';
import { text } from '../fields.ts';

/**
 * 50 MiB, or 52,428,800 bytes; an upload of exactly that size is accepted.
 */
const LARGEST = 50 * 2 ** 20;

export default group((api, world) => {
  /** The declared key and type of each pending upload, by upload id. */
  const awaited = new Map<string, { key: string; type: string }>();

  api.post('/api/storage/presign', ({ body, origin }) => {
    const [filename, folder, type] = [text(body.filename), text(body.file_type), text(body.content_type)];
    // The folder may hold only word characters, so it can't add a slash and the key keeps the form
    // `folder/id.ending`.
    if (!filename || !/^\w+$/.test(folder) || !type) throw new Refusal('上传参数不完整');
    // Takes the last dot and one to eight word characters after it: `Photo.JPG` gives `.jpg`, and
    // a name without such an ending gives nothing.
    const ending = /\.\w{1,8}$/.exec(filename)?.[0].toLowerCase() ?? '';
    const id = randomUUID();
    const object_key = `${folder}/${id}${ending}`;
    awaited.set(id, { key: object_key, type });
    return { upload_url: `${origin}/upload/${id}`, object_key };
  });

  api.web.put('/upload/:id', async (context) => {
    const upload = awaited.get(context.req.param('id'));
    if (!upload) return context.text('上传地址已失效', 403);
    if (context.req.header('content-type') !== upload.type) return context.text('文件类型与申请时不同', 403);
    const bytes = new Uint8Array(await context.req.arrayBuffer());
    if (bytes.length > LARGEST) return context.text('文件过大', 413);
    // Reached only when the type and size were accepted, so a refused upload can be repeated at
    // the same URL.
    awaited.delete(context.req.param('id'));
    world.files.set(upload.key, { type: upload.type, bytes });
    return context.body(null, 200);
  });

  /** `avatar/1003` and `cover/1003` are that user's, for pages that don't know the keys, such as the gallery. */
  const keyOf = (path: string): string => {
    // `avatar/1003` yields the picture `avatar` and the id `1003`. Other paths, including uploaded
    // keys with a UUID, don't match and are returned unchanged, as is the path of an unknown user
    // or one without that picture.
    const [, picture, id] = /^(avatar|cover)\/(\d+)$/.exec(path) ?? [];
    return (picture && world.users.get(Number(id))?.[picture as 'avatar' | 'cover']) || path;
  };

  api.web.get('/storage/*', async (context) => {
    const key = keyOf(decodeURIComponent(context.req.path.slice('/storage/'.length)));
    // Drawn pictures take precedence: stored files are consulted only when `drawFrames` returns no
    // frames for the key.
    const frames = drawFrames(key);
    const file = frames.length > 0 ? { type: 'image/webp', bytes: await toBitmap(frames) } : world.files.get(key);
    if (!file) return context.text('文件不存在', 404);
    return context.body(file.bytes, 200, { 'content-type': file.type, 'cache-control': 'public, max-age=3600' });
  });
});
