import { PlainView } from '../kit/display/plain-view.tsx';

/** A page without a screen of its own yet. */
export default function PlainPage() {
  return (
    <div className="h-full">
      <PlainView />
    </div>
  );
}
