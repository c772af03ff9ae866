import type { CoinType } from '#/core/coins/coin_type';
import type { Failure } from '#/core/error/failures';
import type { ConnectionTrouble } from '#/core/session/use_connection_trouble';
import { HistoryMessages } from '#/l10n/history_messages';

/** Why the list doesn't move, in a sentence; null when nothing keeps it from that. `failure` is the last read's. */
export function standstillReason(
  coin: CoinType,
  trouble: ConnectionTrouble | null,
  failure: Failure | null,
): string | null {
  switch (trouble) {
    case 'offline':
      return HistoryMessages.historyOffline;
    case 'unreachable':
      return HistoryMessages.historyUnreachable(coin.displayName);
    case null:
      return failure?.localizedMessage() ?? null;
  }
}
