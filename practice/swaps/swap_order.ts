import { randomBytes } from 'node:crypto';
import { atomicToDecimal } from '#/core/money/atomic_to_decimal';
import type { ReceivedPayment } from '../services/paying_chain';
import type { SwapFate } from './swap_faults';
import { receivedAt, type SwapSide } from './swap_side';

export interface SwapTerms {
  readonly id: string;
  readonly from: SwapSide;
  readonly to: SwapSide;
  readonly depositAddress: string;
  /** In atomic units, as `amountTo`. Null: whatever comes. */
  readonly amount: bigint | null;
  readonly amountTo: bigint | null;
  /** What is due for a deposit. Who deposits another amount than agreed gets as much more or less. */
  readonly dueFor: (deposited: bigint) => bigint;
  readonly payoutAddress: string;
  /** Without it what can't be swapped goes to the payer, if the chain tells who that is. */
  readonly refundAddress?: string;
  /** Milliseconds since 1970. */
  readonly expiresAt: number;
  /** Default: what has come to the deposit address. */
  readonly findDeposit?: () => Promise<ReceivedPayment | null>;
}

export type SwapStep =
  'waiting' | 'confirming' | 'exchanging' | 'sending' | 'success' | 'refunded' | 'expired' | 'failed';

interface SwapPayment {
  readonly txId: string;
  readonly amount: bigint;
}

/** One order from its deposit to its payout. Each step is taken when somebody asks it to go on. */
export class SwapOrder {
  step: SwapStep = 'waiting';
  deposit: ReceivedPayment | null = null;
  /** What went out, to the payee or back. */
  payout: SwapPayment | null = null;

  readonly #tellAnybody: (line: string) => void;

  constructor(
    readonly terms: SwapTerms,
    tell: (line: string) => void = () => {},
  ) {
    this.#tellAnybody = tell;
    const { amount, amountTo, depositAddress, from, payoutAddress, to } = terms;
    this.#tell(
      `${textOf(amount, from)} at ${depositAddress} for ${textOf(amountTo, to)} to ${payoutAddress}`,
    );
  }

  /** A person says that the coins came, where no chain can tell it. */
  takeDeposit(amount: bigint): void {
    this.deposit = { txId: madeUpId(), contract: this.terms.from.contract, amount, confirmations: 1 };
  }

  /** `confirmations`: so many blocks have to hold a deposit before it counts. */
  async advance(fate: SwapFate | null, confirmations: number): Promise<void> {
    const before = this.step;
    this.step = await this.#next(fate, confirmations);
    if (this.step !== before) {
      const { deposit, payout } = this;
      const known = payout ? `, paid in ${payout.txId}` : deposit ? `, deposit in ${deposit.txId}` : '';
      this.#tell(`${this.step}${known}`);
    }
  }

  async #next(fate: SwapFate | null, confirmations: number): Promise<SwapStep> {
    const { dueFor, expiresAt, payoutAddress, to } = this.terms;
    switch (this.step) {
      case 'waiting':
        if (fate === 'expires' || Date.now() >= expiresAt) {
          return 'expired';
        }
        await this.#look();
        return this.deposit ? 'confirming' : 'waiting';
      case 'expired':
        await this.#look();
        return this.#hasDeposit(confirmations) ? this.#refund('expired') : 'expired';
      case 'confirming':
        await this.#look();
        if (!this.#hasDeposit(confirmations)) {
          return 'confirming';
        }
        return fate === 'refunds' ? this.#refund('failed') : 'exchanging';
      case 'exchanging': {
        if (fate === 'sticks') {
          return 'exchanging';
        }
        const due = dueFor(this.deposit?.amount ?? 0n);
        if (due === 0n) {
          return this.#refund('failed');
        }
        const paid = fate === 'paysShort' ? (due * 9n) / 10n : due;
        const txId = fate === 'paysNothing' ? madeUpId() : await payOut(to, payoutAddress, paid);
        this.payout = { txId, amount: paid };
        return 'sending';
      }
      case 'sending':
        return 'success';
      default:
        return this.step;
    }
  }

  /** What a person has told stays. */
  async #look(): Promise<void> {
    const { depositAddress, findDeposit, from } = this.terms;
    const found = findDeposit ? await findDeposit() : (await receivedAt(from, depositAddress))[0];
    this.deposit = found ?? this.deposit;
  }

  #hasDeposit(confirmations: number): boolean {
    return this.deposit !== null && this.deposit.confirmations >= confirmations;
  }

  /** Where nobody knows whom to send it to, the order comes to another end. */
  async #refund(otherwise: SwapStep): Promise<SwapStep> {
    const { amount = 0n, payer = '' } = this.deposit ?? {};
    const address = this.terms.refundAddress || payer;
    if (address === '') {
      return otherwise;
    }
    this.payout = { txId: await payOut(this.terms.from, address, amount), amount };
    return 'refunded';
  }

  #tell(line: string): void {
    this.#tellAnybody(`${this.terms.id}: ${line}`);
  }
}

/** Where no chain runs, nothing is paid. */
async function payOut({ chain, contract }: SwapSide, address: string, amount: bigint): Promise<string> {
  if (chain && contract === null) {
    return chain.pay(address, amount);
  }
  return (await chain?.mint?.(contract ?? '', address, amount)) ?? madeUpId();
}

export function madeUpId(): string {
  return randomBytes(32).toString('hex');
}

function textOf(amount: bigint | null, { asset }: SwapSide): string {
  const text = amount === null ? 'any amount of' : atomicToDecimal(amount, asset.decimals);
  return `${text} ${asset.displayTicker}`;
}
