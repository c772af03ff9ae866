/** What nodes say of code that ends badly. */
const contractFailure =
  /revert|invalid opcode|out of gas|invalid jump|stack (under|over)flow|vm execution|evm error/i;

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

  /** The contract has run and didn't want to. Else the node itself has failed, or is too busy. */
  get isByContract(): boolean {
    return this.code === 3 || this.data !== null || contractFailure.test(this.message);
  }

  override toString(): string {
    return `${this.name}(${this.code}): ${this.message}`;
  }
}
