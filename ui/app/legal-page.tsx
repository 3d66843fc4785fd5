/*
 * Shows a legal text under one of two headings, chosen by the route pattern. The user agreement
 * takes its title, version, date and sections from the client operations config, while the privacy
 * policy shows only its heading and the button. The button opens the matching address from the
 * settings in both cases.
 */
import { Button } from '../kit/controls/button.tsx';
import { ExternalIcon } from '../kit/display/icons.ts';
import { readRecord } from '../kit/record.ts';
import { useRoute } from '../kit/router.ts';
import { getRuntimeText, useClientOperationsConfig } from '../service/runtime-config.ts';
import { settings } from '../service/settings.ts';
import { openHttpLink } from '../service/window/links.ts';

/** The terms or the privacy policy from the service, with a link to the full text on the web site. */
export default function LegalPage() {
  const privacy = useRoute().pattern === '/privacy';
  const { section } = useClientOperationsConfig();
  // For the privacy policy, or when the config holds no record of terms, this is an empty object,
  // so the sections and details below come out empty and the title falls back to `name`.
  const terms = (!privacy && readRecord(section('legal').terms)) || {};
  const sections = Array.isArray(terms.sections) ? terms.sections : [];
  // Keeps non-empty strings only: a version given as the number 2 is left out, and with nothing
  // left the line is not rendered.
  const about = [terms.version, terms.effective_date].filter((text) => typeof text === 'string' && text);
  const name = privacy ? '隐私政策' : '用户协议';

  return (
    <main className="h-full overflow-y-auto bg-page select-text">
      <article className="mx-auto max-w-180 px-8 py-12">
        <h1 className="text-hero font-semibold">{getRuntimeText(terms.title, name)}</h1>
        {about.length > 0 && <p className="mt-1 text-note text-faint">{about.join(' · ')}</p>}
        {sections.map((one, place) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: the sections have no id and are never reordered.
          <section key={place} className="mt-8">
            <h2 className="text-title font-semibold">{getRuntimeText(one?.title, '')}</h2>
            <p className="mt-2 text-lead whitespace-pre-line text-muted">{getRuntimeText(one?.content, '')}</p>
          </section>
        ))}
        <Button
          className="mt-8"
          onClick={() => openHttpLink(privacy ? settings.PRIVACY_POLICY_URL : settings.USER_AGREEMENT_URL)}
        >
          《{name}》
          <ExternalIcon />
        </Button>
      </article>
    </main>
  );
}
