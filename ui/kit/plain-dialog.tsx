/** A dialog with a title and nothing in it yet. */
export function PlainDialog({ title, onClose }: { title: string; onClose: () => void }) {
  return (
    <div role="dialog" aria-label={title} className="fixed inset-0 z-50 grid place-items-center bg-black/60">
      <div className="w-96 rounded-m bg-raised p-5 shadow-float">
        <h2 className="text-title">{title}</h2>
        <button type="button" className="mt-5 text-accent" onClick={onClose}>
          关闭
        </button>
      </div>
    </div>
  );
}
