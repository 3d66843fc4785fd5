/** "1.2w 人在线" behind a green dot. */
export function OnlineCount({ count, className = '' }: { count: string; className?: string }) {
  return (
    <span className={`flex shrink-0 items-center gap-1.5 text-hint ${className}`}>
      <span className="size-1.5 rounded-full bg-success" />
      {count} 人在线
    </span>
  );
}
