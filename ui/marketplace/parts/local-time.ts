const formatted = (format: Intl.DateTimeFormat) => (time: string | undefined) => {
  const ms = Date.parse(time ?? '');
  return Number.isNaN(ms) ? '—' : format.format(ms);
};

/** `2026/5/21` */
export const localDate = formatted(new Intl.DateTimeFormat('zh-CN'));

/** `2026/5/21 20:05:00` */
export const localDateTime = formatted(new Intl.DateTimeFormat('zh-CN', { dateStyle: 'short', timeStyle: 'medium' }));

/** Like `localDateTime`, but in Beijing time. */
export const formatBeijingTime = formatted(
  new Intl.DateTimeFormat('zh-CN', { dateStyle: 'short', timeStyle: 'medium', timeZone: 'Asia/Shanghai' }),
);
