import { AppLogger } from '#/core/utils/logger';
import { PaymentRun } from './payment_run';
import type { PaymentWorld } from './payment_world';

/** Plays one run on a new world. Throws what the user was told and isn't so, with the log of it all. */
export function playRun(seed: number, startWorld: () => Promise<PaymentWorld>): Promise<void> {
  return tellFaults(async (log) => PaymentRun.play(seed, await startWorld(), log));
}

export async function tellFaults(
  play: (log: string[]) => Promise<{ readonly faults: readonly string[] }>,
): Promise<void> {
  const log: string[] = [];
  AppLogger.init(({ level, message }) => {
    const line = `    ${message}`;
    if (level !== 'debug' && !message.includes(' sync poll') && log.at(-1) !== line) {
      log.push(line);
    }
  });
  const { faults } = await play(log);
  if (faults.length > 0) {
    throw new Error([...faults, ...log].join('\n'));
  }
}
