import type { CompanionPerson } from '../../service/companion/companion-person.ts';

export const presenceLabel = ({ accepting, presenceState }: CompanionPerson): string =>
  accepting ? '接单中' : presenceState === 'away' ? '暂时离开' : '休息中';

/** Whether the record has the companion's user id. */
export const hasAccount = ({ userId }: CompanionPerson): boolean => !['', '0'].includes(userId.trim());

/** A price without trailing zeros. */
export const yuanText = (yuan: number): string => (Number.isFinite(yuan) ? String(yuan) : '—');
