import { writeJson } from '#/core/utils/write_json';
import type { EthRpcError } from './eth_rpc_error';

/** Nothing to tell is a null, which pages can read. */
export function encodeEthResult(value: unknown): string {
  return writeJson({ result: value ?? null });
}

export function encodeEthError(error: EthRpcError): string {
  return writeJson({ error: error.toJson() });
}
