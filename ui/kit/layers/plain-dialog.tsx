import { PlainView } from '../display/plain-view.tsx';
import { Dialog } from './dialog.tsx';

/** A dialog with a title and nothing in it yet. */
export function PlainDialog({ title, onClose }: { title: string; onClose: () => void }) {
  return (
    <Dialog open title={title} onClose={onClose}>
      <div className="h-60">
        <PlainView />
      </div>
    </Dialog>
  );
}
