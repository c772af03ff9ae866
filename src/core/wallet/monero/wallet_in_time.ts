import { withTimeLimit } from '#/toolkit/timers';
import { EngineUnresponsiveException } from '../../error/exceptions';

const limitMs = 30_000;

/** The handle of a wallet that the engine makes or opens. Who gets an error has to stop the engine. */
export function walletInTime(call: Promise<number>, action: 'create' | 'restore' | 'open'): Promise<number> {
  return withTimeLimit(call, limitMs, () => {
    throw new EngineUnresponsiveException(`The Monero engine did not respond to ${action} in time`);
  });
}
