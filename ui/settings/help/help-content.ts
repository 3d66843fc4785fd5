/*
 * Turns the loosely typed help section of the configuration into categories of questions, and
 * searches them. Entries pass through enabledInOrder and then questionOf, which drop what is
 * disabled or malformed, so the later functions can rely on complete questions.
 */
import { asNumber, isText, listOf, recordsOf, type UnknownRecord } from '../../kit/record.ts';
import {
  BUILTIN_HELP_CONTENT,
  COMMUNITY_CATEGORY,
  FRAUD_GUIDE,
  FRAUD_GUIDE_QUESTION,
  type HelpContent,
  type HelpQuestion,
} from './builtin-help.ts';

const isFraudGuide = ({ question }: HelpQuestion) => question === FRAUD_GUIDE_QUESTION;

/**
 * Only a literal false disables an entry. One without a usable sort counts as 0, so sorts of 2,
 * none and 1 come out as none, 1, 2; ties keep their configured order.
 */
const enabledInOrder = (list: unknown) =>
  recordsOf(list)
    .filter(({ enabled }) => enabled !== false)
    .sort((a, b) => (asNumber(a.sort) ?? 0) - (asNumber(b.sort) ?? 0));

/**
 * Returns a list of one or none, so that flatMap drops unusable questions. A text answer wins over
 * given paragraphs and is split at line breaks without the blank lines: "a\r\n\r\nb" gives "a" and
 * "b".
 */
function questionOf({ question, answer, paragraphs: given }: UnknownRecord): HelpQuestion[] {
  const paragraphs = typeof answer === 'string' ? answer.split(/\r?\n/).filter(Boolean) : listOf(given).filter(isText);
  return isText(question) && paragraphs.length > 0 ? [{ question, paragraphs }] : [];
}

/** The articles of the configuration's `help_center` section, or the built-in ones when it has no usable category. */
export function helpContentOf(section: UnknownRecord): HelpContent {
  const content = new Map<string, HelpQuestion[]>();
  for (const { name, items } of enabledInOrder(section.categories)) {
    if (!isText(name) || !Array.isArray(items)) continue;
    const questions = enabledInOrder(items).flatMap(questionOf);
    // A disabled guide has been filtered out by now, so the built-in one is added in that case
    // too.
    if (name === COMMUNITY_CATEGORY && !questions.some(isFraudGuide)) questions.push(FRAUD_GUIDE);
    content.set(name, questions);
  }
  return content.size > 0 ? { categories: [...content.keys()], content } : BUILTIN_HELP_CONTENT;
}

export const searchQuestions = (questions: readonly HelpQuestion[], search: string): HelpQuestion[] =>
  questions.filter(({ question, paragraphs }) => [question, ...paragraphs].some((text) => text.includes(search)));

/**
 * The position counts within the whole category, so it matches a displayed row only while no
 * search narrows the list.
 */
export function findFraudGuide({ content }: HelpContent): { category: string; position: number } | undefined {
  for (const [category, questions] of content) {
    const position = questions.findIndex(isFraudGuide);
    if (position >= 0) return { category, position };
  }
  return undefined;
}
