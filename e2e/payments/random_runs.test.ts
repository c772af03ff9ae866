import { inject, test, vi } from 'vitest';
import { playRun } from './play_run';
import { paymentWorlds, slowPaymentWorlds } from './worlds';

declare module 'vitest' {
  interface ProvidedContext {
    /** From `npm run payments`: one of several shares of so many runs. */
    paymentRuns?: {
      readonly runs: number;
      readonly chain: string;
      readonly firstSeed: number;
      readonly share: number;
      readonly shares: number;
    };
  }
}

vi.mock('#/toolkit/timers', async (original) => {
  const timers = await original<typeof import('#/toolkit/timers')>();
  return { ...timers, delay: (delayMs: number) => timers.delay(delayMs / 20) };
});

const names = Object.keys(paymentWorlds);
// Without the command one run for each chain, so that they all stay playable.
const { chain, firstSeed, runs, share, shares } = inject('paymentRuns') ?? {
  runs: names.length,
  chain: '',
  firstSeed: 1,
  share: 0,
  shares: 1,
};
const chains = chain ? [chain] : names;
const played = Array.from({ length: runs }, (_, place) => ({
  chain: chains[place % chains.length] ?? '',
  seed: firstSeed + Math.floor(place / chains.length),
})).filter((_, place) => Math.floor((place * shares) / runs) === share);

for (const { chain, seed } of played) {
  test(`${chain} ${seed}`, async () => {
    const startWorld = { ...paymentWorlds, ...slowPaymentWorlds }[chain];
    if (!startWorld) {
      throw new Error(`There is no "${chain}" among ${names.join(', ')}`);
    }
    await playRun(seed, startWorld);
  });
}
