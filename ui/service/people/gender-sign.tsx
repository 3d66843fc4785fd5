/** Stands after a name; nothing unless the gender is "male" or "female". */
export function GenderSign({ gender }: { gender: string | undefined }) {
  if (gender !== 'male' && gender !== 'female') return null;
  const [sign, label, color] = gender === 'female' ? ['♀', '女生', 'text-[#ff7eb3]'] : ['♂', '男生', 'text-[#5cb3ff]'];
  return (
    <span role="img" aria-label={label} className={`shrink-0 text-body font-bold ${color}`}>
      {sign}
    </span>
  );
}
