import { HistoryUnavailableException } from '../../history/history_unavailable_exception';

export class EthHistoryUnavailableException extends HistoryUnavailableException {
  override readonly name = 'EthHistoryUnavailableException';
}
