/** No indexer gave an answer that can be used. */
export class HistoryUnavailableException extends Error {
  override readonly name: string = 'HistoryUnavailableException';
}
