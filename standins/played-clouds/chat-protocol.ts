// biome-ignore lint/suspicious/noExplicitAny: each command has a body of its own, which tests read freely.
export type Body = Record<string, any>;

/** Handles one command of a user; the result is merged into a plain success response. */
export type ChatAnswer = (body: Body, head: { identifier: string }) => object;

/** Pushes an event to the users that match, by default to all. */
export type Push = (event: object, isFor?: (user: string) => boolean) => void;

export const now = () => Math.floor(Date.now() / 1000);

export const sentBy = (from: string) => ({ From_Account: from, TinyId: `1441${from}`, MsgTimeStamp: now() });
