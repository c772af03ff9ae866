/** A node's refusal, in its own words. */
export class TronRpcException extends Error {
  override readonly name = 'TronRpcException';

  override toString(): string {
    return `${this.name}(Error): ${this.message}`;
  }
}
