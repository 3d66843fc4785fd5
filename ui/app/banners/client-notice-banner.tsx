/** The service's notice below the title bar, or its maintenance screen over everything. */
export function ClientNoticeBanner() {
  return null;
}
