import { useRoute } from '../kit/router.ts';

/** A page without a screen of its own yet. */
export default function PlainPage() {
  return <main className="grid h-full place-items-center text-muted">{useRoute().path}</main>;
}
