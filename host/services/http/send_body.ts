import type { ClientRequest } from 'node:http';
import { HttpFailure } from '#/platform/http/http_client';
import { TimeLimit } from '../network/time_limit';
import type { WireRequest } from './wire_request';

/** Writes each piece when the network has taken the one before. What goes wrong ends the request. */
export async function sendBody(outgoing: ClientRequest, { body, sendTimeout }: WireRequest): Promise<void> {
  const limit = new TimeLimit();
  outgoing.once('close', () => limit.stop());
  try {
    for await (const piece of body ?? []) {
      limit.start(sendTimeout, () =>
        outgoing.destroy(new HttpFailure('sendTimeout', `no bytes sent within ${sendTimeout} ms`)),
      );
      await new Promise((taken) => outgoing.write(piece, taken));
      limit.stop();
      if (outgoing.destroyed) {
        return;
      }
    }
    outgoing.end();
  } catch (error) {
    outgoing.destroy(error as Error);
  }
}
