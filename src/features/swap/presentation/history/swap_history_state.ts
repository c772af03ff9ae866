/*
 * Holds what the history screen draws. Status and refreshing are separate, so loaded rows can stay
 * visible while newer ones are fetched; empty rows mean "no swaps" only once loaded.
 */
import { Value } from '#/toolkit/value';
import type { SwapHistoryRow } from './swap_history_row';

export type SwapHistoryStatus = 'initial' | 'loading' | 'loaded';

interface SwapHistoryFields {
  readonly status: SwapHistoryStatus;
  /** Newest first. */
  readonly rows: readonly SwapHistoryRow[];
  /** Somebody is being asked. */
  readonly refreshing: boolean;
}

export class SwapHistoryState extends Value<SwapHistoryFields> {
  static readonly initial = new SwapHistoryState({ status: 'initial', rows: [], refreshing: false });
}
