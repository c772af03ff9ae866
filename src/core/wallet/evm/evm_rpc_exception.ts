/** A node's refusal, in its own words. */
export class EvmRpcException extends Error {
  override readonly name = 'EvmRpcException';

  constructor(
    message: string,
    readonly code: number | null = null,
    /** What the contract said, in hexadecimal. */
    readonly data: string | null = null,
  ) {
    super(message);
  }

  override toString(): string {
    return `${this.name}(${this.code}): ${this.message}`;
  }
}
