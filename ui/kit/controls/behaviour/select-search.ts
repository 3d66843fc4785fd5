export interface SelectOption {
  value: string;
  label: string;
  hint?: string;
  disabled?: boolean;
}

/** Matches the query as a substring or a subsequence of the option's texts: "bj" finds Beijing. */
export function passesSearch({ label, hint = '', value }: SelectOption, query: string): boolean {
  const wanted = query.trim().toLowerCase();
  const text = `${label} ${hint} ${value}`.trim().toLowerCase();
  if (text.includes(wanted)) return true;
  let at = 0;
  for (const character of wanted) {
    at = text.indexOf(character, at) + 1;
    if (at === 0) return false;
  }
  return true;
}
