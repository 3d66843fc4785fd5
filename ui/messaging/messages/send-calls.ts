/** For each kind of message, the SDK call that creates it and the name under which a failed send is logged. */
export const SEND_CALLS = {
  text: { create: 'createTextMessage', call: 'sendMessage' },
  image: { create: 'createImageMessage', call: 'sendImageMessage' },
  file: { create: 'createFileMessage', call: 'sendFileMessage' },
} as const;

export type SendKind = keyof typeof SEND_CALLS;
