/** The class of a `DialogShell` that covers the whole window. */
export const FULL_WINDOW =
  'h-screen max-h-none w-screen max-w-none rounded-none bg-page shadow-none starting:scale-100';
