/** Only what has a picture can be shown. */
export const hasAdImage = ({ image_url }: { image_url?: string | null }): boolean => Boolean(image_url?.trim());
