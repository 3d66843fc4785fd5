/** The user's student verification status and university. */
import { isRecord, isText, textOf, trimmedText } from '../../kit/record.ts';
import type { UniversityCheckResult } from '../../service/operations/user.ts';
import type { CurrentUser } from '../../service/session/current-user.ts';
import type { University } from './university.ts';

export type UniversityVerificationState = 'verified' | 'pending' | 'real-name-complete' | 'unverified';

/**
 * Statuses are lowercased before the comparison, so entries in both lists must be lowercase.
 */
const PASSED = ['verified', 'approved', 'passed'];
const PENDING = ['pending', 'reviewing', 'submitted'];

/**
 * The strongest evidence wins: a true flag gives 'verified' even if the status still says
 * 'pending'. An unknown or missing status counts as neither and falls through to the real-name
 * check.
 */
export function verificationStateOf(user: Partial<CurrentUser> | undefined): UniversityVerificationState {
  const status = trimmedText(user?.university_verification_status).toLowerCase();
  if (user?.university_verified === true || PASSED.includes(status)) return 'verified';
  if (PENDING.includes(status)) return 'pending';
  return user?.real_name_verified === true ? 'real-name-complete' : 'unverified';
}

/** A report that doesn't pass goes to manual review. */
export const isUniversityCheckPassed = (result: UniversityCheckResult | null | undefined): boolean =>
  result?.verified === true || PASSED.includes(textOf(result?.status).toLowerCase());

/**
 * This and the next two patterns see key names in lowercase without `_` and `-`, so
 * `university_name` and `universityName` both match as `universityname`.
 */
const NAME_KEY = /^(university|school|college|institution|verifieduniversity|verifiedschool)name$/;
const SCHOOL_KEY = /^(university|school|college|institution)$/;
const TITLE_KEY = /^(name|title|label|fullname)$/;
/**
 * Tested against the raw key, hence the `i` flag, and matches anywhere in it: `studentInfo` is
 * searched too.
 */
const RELATED_KEY = /university|school|college|institution|education|academic|student|verification|certification/i;
const DEEPEST_LEVEL = 4;

const valuesAt = (record: object, key: RegExp): unknown[] =>
  Object.entries(record).flatMap(([name, value]) => (key.test(name.toLowerCase().replace(/[_-]/g, '')) ? [value] : []));

/** The user record has no fixed place for the name, so every likely one is tried. Empty when there is none. */
export function findVerifiedUniversityName(record: unknown, level = 0): string {
  // The limit ends the recursion even for a record that contains itself. Levels 0 to 4 are read.
  if (typeof record !== 'object' || record === null || level > DEEPEST_LEVEL) return '';
  // The order is the priority: a name key on this level, then a school key (its text, or a title
  // inside its object), then whatever related nested objects yield.
  const candidates = [
    ...valuesAt(record, NAME_KEY),
    ...valuesAt(record, SCHOOL_KEY).flatMap((school) => (isRecord(school) ? valuesAt(school, TITLE_KEY) : [school])),
    ...Object.entries(record).map(
      ([key, value]) => RELATED_KEY.test(key) && findVerifiedUniversityName(value, level + 1),
    ),
  ];
  // Unrelated keys leave `false` among the candidates, and `isText` passes over it.
  return trimmedText(candidates.find(isText));
}

export function findUserUniversity(universities: readonly University[], id: string, name: string) {
  // The `id &&` guard keeps an empty id from matching a school; the name decides then, and also
  // when the id is unknown.
  return universities.find((one) => id && one.id === id) ?? universities.find((one) => one.name === name.trim());
}
