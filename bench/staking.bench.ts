/*
 * Measures how fast the app's staking views open, and how long and with how many node requests a
 * wallet reads ten stakes. The tap cases run in the app through `withStaker`, which makes a
 * wallet, gives it stakes and reloads before anything is timed. The reading cases need no app:
 * `readStakes` takes both figures in one run and lets a callback pick one. Both ways rely on
 * `addStakes` for the same set of accounts.
 */
import { CoinType } from '#/core/coins/coin_type';
import { solanaStakeAddress } from '#/core/wallet/solana/solana_derived_addresses';
import type { App } from '../e2e/driver/app';
import { SolanaChain } from '../practice/solana/solana_chain';
import { SolanaNode } from '../practice/solana/solana_node';
import { stakeAccount } from '../practice/solana/stake_account';
import type { Bench } from './bench';
import { timeLastTapTo } from './time_last_tap_to';
import { timed } from './timed';
import { withApp } from './with_app';
import { withSolanaWallets } from './with_solana_wallets';

const pin = '135790';
const stakeCount = 10;

export default [
  {
    name: 'Tap on the staking card to its ten stakes',
    unit: 'ms',
    allowed: 150,
    run: () =>
      withStaker(async (app) => {
        // Not awaited here: the listener has to be in the page before the tap, and the promise
        // settles only after a stake is shown. Awaiting it at once would keep the tap from ever
        // being sent.
        const time = app.page.evaluate(timeLastTapTo, '[data-key^="stake_position_"]');
        await app.key('home_staking_card').tap();
        return time;
      }),
  },
  {
    name: 'Tap on "Stake SOL" to its page',
    unit: 'ms',
    allowed: 150,
    run: () =>
      withStaker(async (app) => {
        await app.key('home_staking_card').tap();
        await app.key('staking_stake_cta').waitFor();
        // Set up only after the card's page is there, so the tap on the card is over and the tap
        // on the button is the one that counts.
        const time = app.page.evaluate(timeLastTapTo, '[data-route="stakeNew"] header');
        await app.key('staking_stake_cta').tap();
        return time;
      }),
  },
  {
    name: 'Ten stakes read',
    unit: 'ms',
    allowed: 300,
    run: () => readStakes(({ time }) => time),
  },
  {
    name: 'Questions for that, beside those for votes',
    unit: '',
    allowed: 12,
    run: () => readStakes(({ questions }) => questions),
  },
] satisfies Bench[];

interface StakesRead {
  readonly time: number;
  readonly questions: number;
}

function readStakes(figureOf: (read: StakesRead) => number): Promise<number> {
  return withSolanaWallets(async ({ chain, first, node }) => {
    await first.generate();
    await addStakes(chain, await first.getAddress());
    // Marks where the requests of the preparation end; the slice below counts only those made for
    // the snapshot.
    const asked = node.requests.length;
    const time = await timed(async () => {
      const { positions } = await first.stakingSnapshot({ refresh: true });
      // An incomplete answer could come faster, so it fails instead of giving a figure.
      if (positions.length !== stakeCount) {
        throw new Error(`The wallet found ${positions.length} stakes.`);
      }
    });
    const questions = node.requests.slice(asked).filter((name) => name !== 'getVoteAccounts').length;
    return figureOf({ time, questions });
  });
}

/** The app knows the stakes when the measuring begins. */
async function withStaker(measure: (app: App) => Promise<number>): Promise<number> {
  const chain = new SolanaChain();
  const node = new SolanaNode(null, chain);
  chain.start();
  await node.start();
  try {
    return await withApp(
      async (app) => {
        await app.start();
        await app.key('chain_row_solana').tap();
        await app.key('wallets_create').tap();
        await app.choosePin(pin);
        // The stake addresses derive from the owner's, so the wallet has to exist before its
        // stakes can.
        await addStakes(chain, await app.addressOf(CoinType.solana.displayName));
        await app.reload();
        await app.enterPin(pin);
        await app.shows('home_staking_card', 'staked');
        return measure(app);
      },
      { settings: { SOL_NODES: node.url, SOLANA_PROXY_URL: node.url } },
    );
  } finally {
    await node.stop();
    chain.stop();
  }
}

/** Where the wallet's own ones lie. */
async function addStakes(chain: SolanaChain, owner: string): Promise<void> {
  const { vote } = chain.validator('Orca');
  for (let number = 0; number < stakeCount; number += 1) {
    // Numbers 0 to 9 give each stake an address of its own. Each holds 10^9 lamports, which is one
    // SOL, with `from` two epochs before the current one.
    const address = await solanaStakeAddress(owner, number);
    chain.setAccount(stakeAccount(address, { owner, vote, lamports: 10n ** 9n, from: chain.epoch - 2 }));
  }
}
