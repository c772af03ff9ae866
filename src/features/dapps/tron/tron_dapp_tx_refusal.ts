/**
 * Names the reasons for refusing a page's transaction, carries one with its detail in an error,
 * and maps it to the code and message that the page receives.
 */
export type TronDappTxRefusalKind = 'malformed' | 'unsupported' | 'inconsistent' | 'notOwner' | 'expired';

/** Why the wallet doesn't sign a page's transaction. */
export class TronDappTxRefusal extends Error {
  override readonly name = 'TronDappTxRefusal';

  constructor(
    readonly kind: TronDappTxRefusalKind,
    readonly detail: string,
  ) {
    super(detail);
  }

  override toString(): string {
    return `TronDappTxRefusal(${this.kind}): ${this.detail}`;
  }
}

const codes: Readonly<Record<TronDappTxRefusalKind, number>> = {
  malformed: -32602,
  unsupported: 4200,
  inconsistent: -32602,
  notOwner: 4100,
  expired: -32602,
};

/** The error that the page gets. */
export function tronRefusalAnswer({ detail, kind }: TronDappTxRefusal) {
  const code = codes[kind];
  // Only kinds with code -32602 get the prefix; the others send their detail alone.
  return { code, message: code === -32602 ? `Invalid parameters: ${detail}` : detail };
}
