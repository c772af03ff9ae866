import { delay } from '#/toolkit/timers';
import { answerValue } from '../rpc/solana_answers';
import type { SolanaCall, SolanaRpc } from '../rpc/solana_rpc';

const recheckPauseMs = 400;
const mostRechecks = 3;

/** Asks whether the network still takes transactions with it. */
export function blockhashCall(blockhash: string): SolanaCall {
  return ['isBlockhashValid', [blockhash, { commitment: 'processed' }]];
}

/** A node that is a little behind doesn't know the newest ones yet. `answer` is the first one to `blockhashCall`. */
export async function blockhashLives(rpc: SolanaRpc, blockhash: string, answer: unknown): Promise<boolean> {
  let isAlive = answerValue(answer) === true;
  for (let check = 0; !isAlive && check < mostRechecks; check += 1) {
    await delay(recheckPauseMs);
    isAlive = answerValue(await rpc.request(...blockhashCall(blockhash))) === true;
  }
  return isAlive;
}
