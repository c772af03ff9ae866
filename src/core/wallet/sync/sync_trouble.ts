import { SyncTroubleMessages } from '#/l10n/sync_trouble_messages';
import { HttpFailure } from '#/platform/http/http_client';
import type { CoinType } from '../../coins/coin_type';
import { NetworkException, WalletException } from '../../error/exceptions';
import {
  ElectrumConnectionException,
  ElectrumUnreachableException,
} from '../../network/electrum/electrum_exceptions';
import { nodeHost } from '../../nodes/node_host';
import { silenceOf } from '../node_trouble';
import { StuckNodeException } from './stuck_node_exception';
import { WrongNetworkException } from './wrong_network_exception';

interface Circumstances {
  readonly coin: CoinType;
  readonly nodeUrl: string;
  /** The wallet knows already that the node is one of another chain. Default: false. */
  readonly isWrongNetwork?: boolean;
}

/** Why a wallet doesn't get on with its sync, in a sentence for people. The error itself belongs into the log. */
export function syncTrouble(
  error: unknown,
  { coin, isWrongNetwork = false, nodeUrl }: Circumstances,
): string {
  const node = nodeHost(nodeUrl);
  if (isWrongNetwork || error instanceof WrongNetworkException) {
    return SyncTroubleMessages.syncTroubleOtherNetwork(node, coin.displayName);
  }
  if (error instanceof StuckNodeException) {
    return SyncTroubleMessages.syncTroubleStuck(node);
  }
  if (error instanceof WalletException) {
    return SyncTroubleMessages.unclear;
  }
  const cause = error instanceof Error && error.cause instanceof HttpFailure ? error.cause : error;
  if (cause instanceof HttpFailure) {
    return httpTrouble(cause, node);
  }
  if (cause instanceof ElectrumUnreachableException) {
    return SyncTroubleMessages.syncTroubleUnreachable(node);
  }
  return cause instanceof ElectrumConnectionException || cause instanceof NetworkException
    ? SyncTroubleMessages.syncTroubleSilent(node)
    : SyncTroubleMessages.syncTroubleUseless(node);
}

function httpTrouble(failure: HttpFailure, node: string): string {
  if (failure.status === 429) {
    return SyncTroubleMessages.syncTroubleBusy(node);
  }
  if (failure.status !== null) {
    return SyncTroubleMessages.syncTroubleUseless(node);
  }
  return silenceOf(failure) === 'timed out'
    ? SyncTroubleMessages.syncTroubleSilent(node)
    : SyncTroubleMessages.syncTroubleUnreachable(node);
}
