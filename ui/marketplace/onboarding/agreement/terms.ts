import { withTimeOut } from '../../../kit/flow.ts';
import { asText, isRecord, isText, recordsOf } from '../../../kit/record.ts';
import { getClientBootstrap } from '../../../service/runtime-config.ts';
import { TERMS_SECTIONS } from './terms-sections.ts';

export interface Terms {
  title: string;
  /** Version and effective date; empty without either. */
  edition: string;
  sections: { title: string; content: string }[];
}

export const BUILT_IN_TERMS: Terms = { title: '用户协议', edition: '', sections: TERMS_SECTIONS };

const TIME_OUT = 10_000;

/** The terms in the configuration's `legal` section, or the built-in ones if it has no valid terms. */
export function termsOf(legal: unknown): Terms {
  const terms = isRecord(legal) && isRecord(legal.terms) ? legal.terms : {};
  const sections = recordsOf(terms.sections).flatMap(({ title, content }) =>
    isText(title) && isText(content) ? { title, content } : [],
  );
  if (sections.length === 0) return BUILT_IN_TERMS;
  const { version, effective_date: date } = terms;
  const edition = [isText(version) && `版本 ${version}`, isText(date) && `生效日期 ${date}`]
    .filter(Boolean)
    .join(' · ');
  return { title: asText(terms.title) ?? BUILT_IN_TERMS.title, edition, sections };
}

/** Always refetches the terms, since the user is about to agree to them. Never rejects. */
export const loadTerms = (): Promise<Terms> =>
  withTimeOut(TIME_OUT, getClientBootstrap).then(
    ({ sections }) => termsOf(sections.legal),
    () => BUILT_IN_TERMS,
  );
