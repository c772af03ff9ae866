import { Value } from '#/toolkit/value';

/** What only one chain can do with a transfer. A chain reads its own kind and takes any other for none; Zano refuses it. */
export abstract class ChainSendOptions extends Value {}

export class NoSendOptions extends ChainSendOptions {
  static readonly instance = new NoSendOptions();
}

export class ZanoSendOptions extends ChainSendOptions {
  readonly mixin = 15;
  readonly hideReceiver = true;
  readonly pushPayer = false;
  readonly paymentId = '';
}

export class ZcashSendOptions extends ChainSendOptions {
  readonly memo: string;
  /** Spends funds that are not shielded too. */
  readonly includeTransparentFunds: boolean;

  constructor({ memo = '', includeTransparentFunds = false } = {}) {
    super();
    this.memo = memo;
    this.includeTransparentFunds = includeTransparentFunds;
  }
}

/** From a payment request. */
export class SolanaPaySendOptions extends ChainSendOptions {
  constructor(
    /** Addresses that the receiver finds the payment by. */
    readonly references: readonly string[],
    readonly memo: string | null = null,
  ) {
    super();
  }
}
