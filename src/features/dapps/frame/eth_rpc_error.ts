/**
 * Why a page doesn't get what it asked for. Web apps go by the code; the words are those that they know. All chains but
 * Zano use it.
 */
export class EthRpcError extends Error {
  constructor(
    readonly code: number,
    message: string,
    readonly data?: string,
  ) {
    super(message);
  }

  static unsupported(method: string): EthRpcError {
    return new EthRpcError(4200, `The method "${method}" is not supported by this wallet.`);
  }

  static invalidParams(detail: string): EthRpcError {
    return new EthRpcError(-32602, `Invalid parameters: ${detail}`);
  }

  /** The person said no. */
  static rejected(): EthRpcError {
    return new EthRpcError(4001, 'User rejected the request.');
  }

  static unauthorized(): EthRpcError {
    return new EthRpcError(4100, 'The requested account and/or method has not been authorized by the user.');
  }

  static insecureOrigin(): EthRpcError {
    return new EthRpcError(4100, 'Only HTTPS origins can connect to the wallet.');
  }

  static noWallet(): EthRpcError {
    return new EthRpcError(4900, 'The wallet is not available.');
  }

  static walletChanged(): EthRpcError {
    return new EthRpcError(4900, 'Active wallet changed.');
  }

  static pending(): EthRpcError {
    return new EthRpcError(-32002, 'Request already pending. Please wait.');
  }

  /** Nobody was asked. */
  static tooMany(): EthRpcError {
    return new EthRpcError(-32005, 'Too many requests were rejected. Please try again.');
  }

  static internal(): EthRpcError {
    return new EthRpcError(-32603, 'Internal error');
  }

  override toString(): string {
    return `EthRpcError(${this.code}): ${this.message}`;
  }

  toJson(): { code: number; message: string; data?: string } {
    const { code, data, message } = this;
    return data === undefined ? { code, message } : { code, message, data };
  }
}
