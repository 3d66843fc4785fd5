/*
 * Shows the session's error text as an alert that fades in and out, redrawn from the `error` field
 * of the session's store.
 */
import { useLeaving } from '../../kit/layers/leaving.ts';
import { useStore } from '../../kit/store.ts';
import type { AcceleratorSession } from './accelerator-session.ts';

/** Reserves one line, so that an error appears without a layout shift. */
export function ErrorLine({ session }: { session: AcceleratorSession }) {
  const error = useStore(session, (state) => state.error);
  // An empty error gives an empty list, and 200 matches the duration of the CSS fade.
  return (
    <div role="alert" className="min-h-5 text-note text-danger-text select-text">
      {useLeaving(error ? [{ id: 'error', error }] : [], 200).map(({ item, leaving }) => (
        <p
          key={item.id}
          className={`wrap-anywhere transition-opacity duration-200 starting:opacity-0 ${leaving ? 'opacity-0' : ''}`}
        >
          {item.error}
        </p>
      ))}
    </div>
  );
}
