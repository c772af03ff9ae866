/*
 * The events that the direct deposit bloc handles: the panel reports the wallet, the user's
 * choices and its visibility, and the bloc adds the poll ticks itself.
 */
import { Value } from '#/toolkit/value';

export class DirectDepositStarted extends Value<{
  readonly zanoAddress: string;
  /** Tells the partner which app asks. */
  readonly label: string;
}> {}

export class DirectDepositEnableRequested extends Value {}

export class DirectDepositDisableRequested extends Value {}

/** Some of the panel can be seen. */
export class DirectDepositScreenOpened extends Value {}

export class DirectDepositScreenClosed extends Value {}

/**
 * Comes from the timer, and also directly after opening or enabling.
 */
export class DirectDepositPollTicked extends Value {}

export type DirectDepositEvent =
  | DirectDepositStarted
  | DirectDepositEnableRequested
  | DirectDepositDisableRequested
  | DirectDepositScreenOpened
  | DirectDepositScreenClosed
  | DirectDepositPollTicked;
