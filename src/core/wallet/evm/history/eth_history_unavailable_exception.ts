/** No indexer gave an answer that can be used. */
export class EthHistoryUnavailableException extends Error {
  override readonly name = 'EthHistoryUnavailableException';
}
