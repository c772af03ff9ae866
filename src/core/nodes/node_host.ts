/** What may be told of a node: its host and port. The rest of an address often carries its owner's key. */
export function nodeHost(url: string): string {
  return URL.canParse(url) ? new URL(url).host : 'an unreadable address';
}
