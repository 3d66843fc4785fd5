/** The date line between two days of a conversation. */
export function DateSeparator({ text }: { text: string }) {
  const line = 'h-px max-w-80 grow bg-line';
  return (
    <div className="flex items-center justify-center gap-3 px-5 py-3 text-hint text-faint">
      <span className={line} />
      {text}
      <span className={line} />
    </div>
  );
}
