import { HistoryUnavailableException } from '../../history/history_unavailable_exception';

export class TronHistoryUnavailableException extends HistoryUnavailableException {
  override readonly name = 'TronHistoryUnavailableException';
}
