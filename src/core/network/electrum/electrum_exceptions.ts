import { isJsonObject } from '../../utils/json_object';

/** The connection failed or was closed. A request that was on its way may have been carried out. */
export class ElectrumConnectionException extends Error {
  override readonly name: string = 'ElectrumConnectionException';

  /** The same words for every kind of it. */
  override toString(): string {
    return `ElectrumConnectionException: ${this.message}`;
  }
}

/** No connection came about: nothing was sent, and a payment that ends so has not left. */
export class ElectrumUnreachableException extends ElectrumConnectionException {
  override readonly name = 'ElectrumUnreachableException';
}

/** The server ended the connection itself. Some do so when they are asked for more than they like. */
export class ElectrumCutOffException extends ElectrumConnectionException {
  override readonly name = 'ElectrumCutOffException';
}

/** The server answered with an error. */
export class ElectrumRpcException extends Error {
  override readonly name = 'ElectrumRpcException';

  constructor(
    message: string,
    readonly code: number | null = null,
  ) {
    super(message);
  }

  /** Reads the "error" of an answer. */
  static from(error: unknown): ElectrumRpcException {
    if (isJsonObject(error) && typeof error.message === 'string') {
      const { message, code } = error;
      return new this(message, Number.isInteger(code) ? (code as number) : null);
    }
    return new this(typeof error === 'string' ? error : textOf(error));
  }

  override toString(): string {
    return this.code === null
      ? `ElectrumRpcException: ${this.message}`
      : `ElectrumRpcException(${this.code}): ${this.message}`;
  }
}

/** The error answers no request, so those that were on their way may have been carried out. */
export class ElectrumSessionException extends ElectrumRpcException {}

function textOf(error: unknown): string {
  return JSON.stringify(error, (_key, value) => (typeof value === 'bigint' ? String(value) : value));
}
