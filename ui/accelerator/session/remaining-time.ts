/** Reads and formats the remaining paid time. */

import { clockText } from '../../kit/display/time-text.ts';
import { asNumber } from '../../kit/record.ts';
import type { AcceleratorRemain } from '../../service/accelerator.ts';

const UNLIMITED = -1;

export function computeRemainingSeconds({
  is_member,
  remain_seconds,
  quota_remain_seconds,
}: AcceleratorRemain): number {
  if (is_member === true || remain_seconds === UNLIMITED) return UNLIMITED;
  return (asNumber(remain_seconds) ?? 0) + (asNumber(quota_remain_seconds) ?? 0);
}

export const isQuotaShortageMessage = (message: string): boolean =>
  /时长|余额|额度|duration|remain|quota|balance/i.test(message) &&
  /不足|不够|暂无|没有|无可用|耗尽|已用完|insufficient|not enough|no remaining|no quota/i.test(message);

const hoursAndMinutes = (seconds: number) => [Math.floor(seconds / 3600), Math.floor(seconds / 60) % 60] as const;

export function remainingText(seconds: number): string {
  if (seconds <= 0) return seconds < 0 ? '无限制' : '0';
  const [hours, minutes] = hoursAndMinutes(seconds);
  return `${hours}小时${minutes}分钟`;
}

export const elapsedText = (seconds: number): string => clockText(...hoursAndMinutes(seconds), seconds % 60);
