/*
 * Posts one JSON-RPC request and sorts what comes back. A text under error.message becomes a
 * refusal in the node's own words, a missing result becomes a general one, and the rest is
 * returned. The HTTP status plays no part.
 */
import { jsonMember } from '#/core/utils/json_member';
import { parseJsonOrNull } from '#/core/utils/parse_json_or_null';
import { writeJson } from '#/core/utils/write_json';
import { EngineRefusal } from '../../host/engines/engine_refusal';

const timeLimitMs = 10_000;

/** Sends one request to a practice node on this computer that speaks HTTP. Gives its result. */
export async function askJsonRpc(port: number, method: string, params: readonly unknown[]): Promise<unknown> {
  // When the time runs out before a response begins, fetch rejects, and the refusal is the one for
  // a node that doesn't listen.
  const request = {
    method: 'POST',
    body: writeJson({ jsonrpc: '2.0', id: 0, method, params }),
    signal: AbortSignal.timeout(timeLimitMs),
  };
  const response = await fetch(`http://127.0.0.1:${port}`, request).catch(() => {
    throw new EngineRefusal(
      `No practice node listens on port ${port}. "npm run practice -- node" starts one.`,
    );
  });
  const answer = parseJsonOrNull(await response.text());
  const refusal = jsonMember(answer, 'error', 'message');
  if (typeof refusal === 'string') {
    throw new EngineRefusal(refusal);
  }
  const result = jsonMember(answer, 'result');
  if (result === undefined) {
    throw new EngineRefusal(`What listens on port ${port} is no practice node, or an ill one.`);
  }
  return result;
}
