import { isJsonObject } from '../../utils/json_object';

/** The results in the answer to a JSON-RPC batch, by the ids of their requests. */
export function batchResults(answer: unknown): ReadonlyMap<unknown, unknown> {
  const replies = Array.isArray(answer) ? answer.filter(isJsonObject) : [];
  return new Map(replies.filter((reply) => 'result' in reply).map(({ id, result }) => [id, result]));
}
