import { readRecord } from '../../kit/record.ts';

const BUILT_IN = ['色情低俗', '垃圾广告', '不友善/恶意辱骂', '内容令我反感', '其他原因'];

/** The service's valid, enabled reasons in its order, or else the built-in ones. */
export function reportReasons(items: unknown): string[] {
  const shown = (Array.isArray(items) ? items : []).flatMap((item) => {
    const { label, enabled, sort } = readRecord(item) ?? {};
    return typeof label === 'string' && enabled !== false ? [{ label, sort: Number(sort ?? 0) || 0 }] : [];
  });
  const labels = shown.sort((a, b) => a.sort - b.sort).map(({ label }) => label);
  return labels.length > 0 ? labels : BUILT_IN;
}

/** This reason requires a description. */
export const isOtherReason = (label: string | undefined): boolean => label === '其他原因' || label === '其他';
