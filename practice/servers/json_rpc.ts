import { isJsonObject } from '#/core/utils/json_object';
import { parseJson } from '#/core/utils/parse_json';

/** What a server can be asked. Tests replace methods, or add some. */
export type RpcMethods = Record<string, (params: unknown) => unknown>;

/** Thrown by a method that refuses. */
export class RpcError extends Error {
  constructor(
    readonly code: number,
    message: string,
    readonly data?: unknown,
  ) {
    super(message);
  }
}

/** The answer to a JSON-RPC request, or the answers to a batch. */
export function answerRpc(methods: RpcMethods, text: string, requests: string[]): unknown {
  const message = parseJson(text);
  const answer = (request: unknown) => {
    if (!isJsonObject(request)) {
      throw new TypeError(`Not a JSON-RPC request: ${text}`);
    }
    const { id, method, params } = request;
    requests.push(String(method));
    return { jsonrpc: '2.0', id, ...outcome(methods[String(method)], params) };
  };
  return Array.isArray(message) ? message.map(answer) : answer(message);
}

function outcome(method: RpcMethods[string] | undefined, params: unknown) {
  try {
    if (!method) {
      throw new RpcError(-32601, 'Method not found');
    }
    return { result: method(params) };
  } catch (error) {
    if (!(error instanceof RpcError)) {
      throw error;
    }
    return { error: { code: error.code, message: error.message, data: error.data } };
  }
}
