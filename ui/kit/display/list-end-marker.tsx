/** Below a list that has nothing more to load. */
export function ListEndMarker() {
  return (
    <p className="flex items-center justify-center gap-3 py-6 text-hint text-faint before:h-px before:w-21 before:bg-line after:h-px after:w-21 after:bg-line">
      已经到底啦
    </p>
  );
}
