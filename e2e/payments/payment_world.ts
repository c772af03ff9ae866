import type { LifecycleWallet } from '#/core/wallet/lifecycle_wallet';
import type { PaymentTerms } from '#/core/wallet/payments/payment_under_way';
import type { PendingTransaction } from '#/core/wallet/pending_transaction';
import type { WalletEngineOps } from '#/core/wallet/wallet_capabilities';
import type { FakeClock } from '#/platform/clock/fake_clock';
import type { PayingChain } from '../../practice/services/paying_chain';
import type { Random } from './random';

export type PayingWallet = LifecycleWallet & WalletEngineOps;

/**
 * One chain as the random runs see it, on which anything goes wrong. Each run starts a new one, which ends with the test
 * (`onTestFinished`); `worlds.ts` lists them. The runs themselves open, close and kill wallets, fill the disk, move the
 * clocks, and pay from a second device; a world gives them what only the chain knows. `ethereum_world.ts` is an example.
 *
 * The pauses of the wallets (`delay`) last a twentieth of their time in these runs.
 */
export interface PaymentWorld<Wallet extends PayingWallet = PayingWallet> {
  /** That of the wallets. */
  readonly clock: Pick<FakeClock, 'advance' | 'elapsed' | 'now' | 'setWall'>;
  /** On which the services of swaps and sales see deposits. Left out: none of them does. */
  readonly chain?: PayingChain;
  /** What people pay, in atomic units. Each payment differs from it by less than a hundredth. */
  readonly amount: bigint;
  /** So many blocks above a payment, everybody takes it for final, or knows that it never arrives. */
  readonly finalAfter: number;
  /** The wallet of this file, not open yet. */
  walletAt(path: string): Wallet;
  /** Gives a new wallet enough for 30 payments, in coins that can be spent at once and apart from each other. */
  fund(wallet: Wallet): Promise<void>;
  /** As if app and host were killed: nothing that the wallets of before still do reaches anything, their files stay. */
  kill(): Promise<void>;
  /** The wallet reads the chain once. */
  sync(wallet: Wallet): Promise<void>;
  /** New blocks, and the time that they take. */
  mine(blocks: number): Promise<void>;
  /** An address that nobody has paid yet. */
  payee(): Promise<string>;
  /** As "Review" does, also after "Max". */
  build(
    wallet: Wallet,
    payee: string,
    amount: bigint | 'all',
    terms?: PaymentTerms,
  ): Promise<PendingTransaction>;
  /** All that this address got and keeps, without fees. */
  received(payee: string): Promise<bigint>;
  /** Whether a payment to this address waits for its block. Left out: none waits for longer than one. */
  isUnderWay?(payee: string): Promise<boolean>;
  /** The sum of what the wallet has on the chain, of all coins and tokens. */
  held(wallet: Wallet): Promise<bigint>;
  /** From now on payments leave, and nobody says so. */
  loseAnswers(): unknown;
  /**
   * What else goes wrong on this chain alone: false refusals, nodes that lag or forget, undone blocks. What is listed
   * twice happens twice as often.
   */
  readonly troubles: readonly Trouble[];
  /** All troubles end. */
  heal(): Promise<void>;
}

/** Gives more for the log, if there is more to tell. */
export type Trouble = readonly [name: string, strike: (random: Random) => unknown];

/** For the orders of wallets. */
export function amountOf(amount: bigint | 'all') {
  return amount === 'all' ? { amount: 0n, sweep: true } : { amount };
}
