import { jsonMember } from '../../../utils/json_member';

export type SolanaCall = readonly [method: string, params?: readonly unknown[]];

/** A Solana node, or a service that answers as one. */
export interface SolanaRpc {
  readonly url: string;
  /** The "result". Throws a `SolanaRpcException` for a refusal, a `SolanaTransportException` without an answer. */
  request(method: string, params?: readonly unknown[]): Promise<unknown>;
  /** The results in the order of the calls. The first that fails fails them all. */
  batch(calls: readonly SolanaCall[]): Promise<readonly unknown[]>;
  /** Cancels what is under way. */
  close(): void;
}

/** The node answered with an error. */
export class SolanaRpcException extends Error {
  override readonly name = 'SolanaRpcException';

  constructor(
    readonly code: number,
    message: string,
    readonly data: unknown = null,
    /** It came with a 5xx or for too many requests: whatever stands before the node may have written it. */
    readonly isGatewayTrouble = false,
  ) {
    super(message);
  }

  /** What the network has against a transaction; null when the error tells nothing of it. */
  get transactionError(): unknown {
    return jsonMember(this.data, 'err') ?? null;
  }

  /** The node itself has said nothing. */
  get isSilence(): boolean {
    return this.isGatewayTrouble && this.transactionError === null;
  }

  override toString(): string {
    return `${this.name}(${this.code}): ${this.message}`;
  }
}

/** There was no answer that could be read. */
export class SolanaTransportException extends Error {
  override readonly name = 'SolanaTransportException';
}

export class SolanaWrongNetworkException extends Error {
  override readonly name = 'SolanaWrongNetworkException';

  constructor(host: string) {
    super(`${host} is not on Solana mainnet`);
  }
}
