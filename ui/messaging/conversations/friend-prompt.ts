// A dismissed "add friend" prompt stays hidden for a day.
import { readRecord } from '../../kit/record.ts';
import { readStored, writeStored } from '../../service/storage.ts';

const KEY = 'zovo_friend_toast_dismissed';
const DAY = 86_400_000;

const dismissals = () => readRecord(readStored(KEY)) ?? {};

export const isPromptDismissed = (peerId: string): boolean => Date.now() - Number(dismissals()[peerId] ?? 0) < DAY;

export const dismissPrompt = (peerId: string) => writeStored(KEY, { ...dismissals(), [peerId]: Date.now() });
