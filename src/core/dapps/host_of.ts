/** What people are shown of a site's origin: its host, with the port if it has one of its own. */
export function hostOf(origin: string): string {
  return URL.canParse(origin) ? new URL(origin).host : origin;
}
