/*
 * Writes requests to the engine as JSON text and turns its replies into plain objects. A reply is
 * checked for emptiness, then syntax, then shape, then a reported error, and only after that is
 * its result unwrapped.
 */
import { FormatException } from '#/toolkit/format_exception';
import { RpcException, WalletException } from '../../error/exceptions';
import { isJsonObject, type JsonObject } from '../../utils/json_object';
import { parseJson } from '../../utils/parse_json';
import { writeJson } from '../../utils/write_json';

export function buildInvokePayload(method: string, params: JsonObject): string {
  return writeJson({ method, params });
}

/** Reads every JSON answer of the engine. `label` names in errors what was asked. */
export function decodeInvokeResponse(text: string, label: string): JsonObject {
  const prefix = `Zano invoke "${label}"`;
  if (text === '') {
    throw new WalletException(`${prefix} returned an empty response (FFI failure)`);
  }
  const reply = parseReply(text, prefix);
  if (!isJsonObject(reply)) {
    throw new WalletException(`${prefix} returned a non-object response`);
  }
  // `"error":null` counts as success.
  if ((reply.error ?? null) !== null) {
    throw new RpcException(`${prefix} failed: ${describeError(reply.error)}`);
  }
  if (isJsonObject(reply.result)) {
    return reply.result;
  }
  // A result that is no object stays wrapped, so [1] gives { result: [1] }; a reply without one,
  // such as {"wallet_id":0}, is returned whole.
  return Object.hasOwn(reply, 'result') ? { result: reply.result } : reply;
}

function parseReply(text: string, prefix: string): unknown {
  try {
    return parseJson(text);
  } catch (error) {
    if (error instanceof FormatException) {
      throw new WalletException(`${prefix} returned malformed JSON: ${error.message}`);
    }
    throw error;
  }
}

function describeError(error: unknown): string {
  // Without a message, the whole error object is written out as JSON.
  const told = isJsonObject(error) ? (error.message ?? error) : error;
  return typeof told === 'string' ? told : writeJson(told);
}
