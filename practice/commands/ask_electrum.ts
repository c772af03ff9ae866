/*
 * Each call opens a TCP connection of its own, writes one line of JSON and takes the first line
 * that comes back. A failed connection and an unusable answer both end as an EngineRefusal, with
 * different words.
 */
import { once } from 'node:events';
import { connect } from 'node:net';
import { createInterface } from 'node:readline';
import { isJsonObject } from '#/core/utils/json_object';
import { parseJson } from '#/core/utils/parse_json';
import { writeJson } from '#/core/utils/write_json';
import { EngineRefusal } from '../../host/engines/engine_refusal';

/**
 * Counts as silence on the connected socket, not as the whole time of the request.
 */
const timeLimitMs = 10_000;

/** Sends one request to a practice node on this computer. Gives its result. */
export async function askElectrum(
  port: number,
  method: string,
  params: readonly unknown[],
): Promise<unknown> {
  const socket = connect(port, '127.0.0.1');
  try {
    await once(socket, 'connect');
  } catch {
    throw new EngineRefusal(
      `No practice node listens on port ${port}. "npm run practice -- node" starts one.`,
    );
  }
  socket.setTimeout(timeLimitMs, () => socket.destroy());
  socket.write(`${writeJson({ jsonrpc: '2.0', id: 0, method, params })}\n`);
  for await (const line of createInterface(socket)) {
    socket.destroy();
    const answer = parseJson(line);
    if (isJsonObject(answer) && answer.error === undefined) {
      return answer.result;
    }
    // An error, or an answer that is no object, leads to the refusal below.
    break;
  }
  throw new EngineRefusal(`What listens on port ${port} is no practice node, or an ill one.`);
}
