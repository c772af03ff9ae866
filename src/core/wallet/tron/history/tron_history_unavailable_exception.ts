/** No indexer gave an answer that can be used. */
export class TronHistoryUnavailableException extends Error {
  override readonly name = 'TronHistoryUnavailableException';
}
