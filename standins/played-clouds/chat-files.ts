// The pictures and files that the real chat SDK uploads.
import type { IncomingMessage, ServerResponse } from 'node:http';
import { buffer } from 'node:stream/consumers';
import type { ChatAnswer } from './chat-protocol.ts';

export const FILE_HOST = 'files.test';

export class ChatFiles {
  readonly #files = new Map<string, Buffer>();

  readonly answers: Record<string, ChatAnswer> = {
    simple_sig: ({ rpt_upload_object: [{ str_file_name }] }) => {
      const address = `https://${FILE_HOST}/${str_file_name}`;
      return { rpt_pre_sig: [{ str_upload_url: address, str_download_url: address }] };
    },
    // The thumbnail, the large picture and the original.
    get_imageinfo: ({ str_image_url }) => ({
      rpt_msg_image_info: [1, 2, 3].map((type) => ({
        uint32_image_type: type,
        str_url: `${str_image_url}?type=${type}`,
        uint32_width: 256,
        uint32_height: 256,
      })),
    }),
  };

  async serve(request: IncomingMessage, response: ServerResponse): Promise<void> {
    const path = request.url?.split('?')[0] ?? '';
    if (request.method === 'PUT') this.#files.set(path, await buffer(request));
    response.end(request.method === 'GET' ? this.#files.get(path) : undefined);
  }
}
