import type { WalletRecord } from '#/core/registry/wallet_record';
import type { SwapAsset } from '#/core/swaps/swap_asset';
import type { SwapHistoryEntry } from '#/core/swaps/swap_history_entry';
import { Value } from '#/toolkit/value';

interface SwapHistoryRowFields {
  readonly entry: SwapHistoryEntry;
  /** Its id, where nobody knows a name. */
  readonly providerName: string;
  /** Null: the app doesn't know the asset any more, as `to`. */
  readonly from: SwapAsset | null;
  readonly to: SwapAsset | null;
  /** Null: it was deleted, or is on another phone only. */
  readonly wallet: WalletRecord | null;
}

export class SwapHistoryRow extends Value<SwapHistoryRowFields> {
  get fromTicker(): string {
    return this.from?.displayTicker ?? tickerIn(this.entry.fromKey);
  }

  get toTicker(): string {
    return this.to?.displayTicker ?? tickerIn(this.entry.toKey);
  }

  get fromNetwork(): string {
    return this.from?.networkLabel ?? networkIn(this.entry.fromKey);
  }

  get toNetwork(): string {
    return this.to?.networkLabel ?? networkIn(this.entry.toKey);
  }
}

function tickerIn(key: string): string {
  return key.split(':')[0] || '?';
}

function networkIn(key: string): string {
  return key.split(':').slice(1).join(':');
}
