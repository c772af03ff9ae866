import { Value } from '#/toolkit/value';

export class SwapHistoryStarted extends Value {}

/** Keeps what is shown until there is more. */
export class SwapHistoryRefreshed extends Value {}

export type SwapHistoryEvent = SwapHistoryStarted | SwapHistoryRefreshed;
