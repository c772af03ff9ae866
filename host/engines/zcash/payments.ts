/*
 * Takes payments from plan to network. A plan chooses notes and locks them, signing turns it into
 * bytes, and broadcasting submits these; then the transaction can be listed as pending and the
 * plan freed. The locks are in the wallet's own content, as `plans` and `sent`, whereas the data
 * needed for signing is only in memory. Callers keep to this order and free the plan at the end
 * whatever the outcome, as stepMigration does.
 */
import { randomBytes } from 'node:crypto';
import { sha256 } from '#/core/crypto/sha256';
import type { BroadcastAnswer } from '#/platform/engines/broadcast_answer';
import type {
  ZcashPayment,
  ZcashPlan,
  ZcashPool,
  ZcashSignedTransaction,
} from '#/platform/engines/zcash_calls';
import { Turns } from '#/toolkit/turns';
import { EngineRefusal } from '../engine_refusal';
import { readRecord, writeRecord } from '../practice_ledger/ledger_record';
import { reasonOf } from './call_answers';
import { describeCoin } from './describe_transaction';
import { outputFor } from './output_for';
import { type PlannedTransaction, planTransaction } from './plan_transaction';
import type { PracticeWallet } from './practice_wallet';
import type { Output, TransactionRequest } from './transaction';
import type { SentTransaction } from './wallet_content';
import { type Note, ownAddressIn } from './wallet_view';

/** A plan that isn't mined by then never will be. */
const blocksToExpiry = 120;

interface PaymentsParts {
  readonly tip: () => Promise<number>;
  readonly submit: (transaction: TransactionRequest) => Promise<BroadcastAnswer>;
  readonly hasSaplingParams: () => Promise<boolean>;
  readonly isIronwoodActive: () => boolean;
}

interface PlanOptions {
  readonly isPoolMigration?: boolean;
}

interface KnownPlan {
  readonly transaction: TransactionRequest;
  readonly usesSapling: boolean;
}

/** What the wallet that is open plans, signs and sends. */
export class Payments {
  readonly #wallet: PracticeWallet;
  readonly #parts: PaymentsParts;
  /** Of this process: those of an earlier one are never signed any more. */
  readonly #plans = new Map<number, KnownPlan>();
  /** Some machine of the network can have them all the same. */
  readonly #refused = new Map<string, SentTransaction>();
  /** No two plans choose notes at the same time. */
  readonly #turns = new Turns();
  #lastPlan = 0;

  constructor(wallet: PracticeWallet, parts: PaymentsParts) {
    this.#wallet = wallet;
    this.#parts = parts;
  }

  async prepare(order: ZcashPayment): Promise<ZcashPlan> {
    const { address, amount, isFeeFromAmount, memo, sourcePools } = order;
    const payment = outputFor({ address, amount, memo: memo ?? '' }, this.#parts.isIronwoodActive() ? 3 : 2);
    return this.plan((notes) => {
      // `sourcePools` has one bit for each pool number: 5 allows the pools 0 and 2, since 1 << 0
      // is 1 and 1 << 2 is 4.
      const plan = planTransaction({
        notes: notes.filter(({ pool }) => (sourcePools & (1 << pool)) !== 0),
        payment,
        isFeeFromAmount,
        changeOf: (pool) => this.#changeOf(pool, address),
      });
      if (!plan) {
        throw new EngineRefusal('There is not enough money for this payment and its fee.');
      }
      return plan;
    });
  }

  /** Locks the notes that `choose` takes from those that can be spent. */
  plan(
    choose: (notes: readonly Note[]) => PlannedTransaction,
    { isPoolMigration = false }: PlanOptions = {},
  ): Promise<ZcashPlan> {
    return this.#turns.take(async () => {
      // At tip 1000 this gives 1120: the ledger still takes the transaction at that height, and
      // refuses it from 1121 on.
      const expiryHeight = (await this.#parts.tip()) + blocksToExpiry;
      // Height 0 means not mined yet, so change can't be spent before its block has come.
      const spendable = this.#wallet.view.notes.filter(({ height, isLocked }) => height > 0 && !isLocked);
      // When `choose` throws, nothing has been locked or remembered yet.
      const { fee, inputs, outputs } = choose(spendable);
      const notes = inputs.map(({ id }) => id);
      // The lock is saved before the plan can be signed. If saving fails, no plan comes into
      // being.
      await this.#wallet.change(({ plans }) => {
        // Goes beyond the saved plans as well, which can be from an earlier process: with 4 and 7
        // saved, the first new id is 8.
        this.#lastPlan = Math.max(this.#lastPlan, ...plans.map(({ id }) => id)) + 1;
        return { plans: [...plans, { id: this.#lastPlan, notes, expiryHeight }] };
      });
      this.#plans.set(this.#lastPlan, {
        transaction: { inputs: notes, outputs, fee, expiryHeight, isPoolMigration },
        usesSapling: [...inputs, ...outputs].some(({ pool }) => pool === 1),
      });
      return {
        id: this.#lastPlan,
        expiryHeight,
        fee,
        inputs: inputs.map(describeCoin),
        outputs: outputs.map((output) => ({ ...describeCoin(output), address: output.address })),
      };
    });
  }

  /** Gives other bytes each time, as real proofs do. */
  async sign(plan: number): Promise<ZcashSignedTransaction> {
    const known = this.#plans.get(plan);
    if (!known) {
      throw new EngineRefusal('This payment was given up.');
    }
    // The plan survives this refusal and can be signed once the parameters are there.
    if (known.usesSapling && !(await this.#parts.hasSaplingParams())) {
      throw new EngineRefusal('The Sapling parameters are missing.');
    }
    // The nonce changes the bytes and with them the id, so signing a plan twice gives two
    // transactions that spend the same notes.
    const raw = Buffer.from(writeRecord({ ...known.transaction, nonce: randomBytes(8).toString('hex') }));
    return { txid: idOf(raw), raw };
  }

  /**
   * Writes the transaction into `sent` before it submits it. If the process ends in between, the
   * wallet still knows that these notes may be spent.
   */
  async broadcast(expiryHeight: number, raw: Uint8Array): Promise<BroadcastAnswer> {
    const record = readRecord<Output>(Buffer.from(raw).toString());
    // Other kinds of record can be readable too; one without inputs is no transaction.
    if (!record || !('inputs' in record)) {
      return { outcome: 'refused', reason: 'these bytes are no transaction' };
    }
    const id = idOf(raw);
    const sending = { id, notes: record.inputs, expiryHeight, isListed: false };
    let mayHaveLeft = false;
    try {
      await this.#wallet.change(({ sent }) => {
        // The same bytes have the same id, so another attempt finds the entry of the earlier one
        // and adds no second.
        mayHaveLeft = sent.some((earlier) => earlier.id === id);
        return mayHaveLeft ? {} : { sent: [...sent, sending] };
      });
    } catch (error) {
      return { outcome: 'unsent', reason: `The wallet can't be saved${reasonOf(error)}` };
    }
    const answer = await this.#parts.submit({ ...record, id });
    await this.#wallet.change(({ plans, sent }) => {
      // From here on the entry in `sent` stands for these notes, so each plan that holds one of
      // them can go.
      if (answer.outcome === 'accepted') {
        return { plans: plans.filter(({ notes }) => !notes.some((note) => record.inputs.includes(note))) };
      }
      // Any other answer comes here, "unsent" too. The entry is kept in memory so that
      // storePending can put it back.
      this.#refused.set(id, sending);
      // An earlier attempt may still arrive.
      return mayHaveLeft ? {} : { sent: sent.filter((one) => one.id !== id) };
    });
    return answer;
  }

  /**
   * Marks a sent transaction as listed. For an id that is neither in `sent` nor among the refused,
   * the list keeps its content.
   */
  storePending(txid: string): Promise<void> {
    const list = (one: SentTransaction) => (one.id === txid ? { ...one, isListed: true } : one);
    const refused = this.#refused.get(txid);
    return this.#wallet.change(({ sent }) => {
      // A refused transaction is added again only if `sent` lacks it, so that calling this twice
      // makes no duplicate.
      const isKnown = !refused || sent.some(({ id }) => id === txid);
      return { sent: (isKnown ? sent : [...sent, refused]).map(list) };
    });
  }

  async freePlan(plan: number): Promise<void> {
    // Saved first: if that fails, the plan stays in memory too, and the call can be repeated. An
    // unknown id changes nothing.
    await this.#wallet.change(({ plans }) => ({ plans: plans.filter(({ id }) => id !== plan) }));
    this.#plans.delete(plan);
  }

  /**
   * Drops the locks of all plans, also of those that an earlier process left behind. The entries
   * in `sent` stay.
   */
  unlockNotes(): Promise<void> {
    return this.#wallet.change(() => ({ plans: [] }));
  }

  /** Nothing new goes into Orchard once Ironwood is there. No change looks like a part of the payment. */
  #changeOf(pool: ZcashPool, recipient: string): Output {
    const change = outputToSelf(this.#wallet, pool === 2 && this.#parts.isIronwoodActive() ? 3 : pool);
    const { unifiedAddress } = this.#wallet.account;
    // When the wallet pays its own address, change to that address would look like a second
    // payment. It then shows the unified address, while `owner` stays as it was.
    return change.address === recipient ? { ...change, address: unifiedAddress } : change;
  }
}

/** With nothing in it yet. */
export function outputToSelf({ account }: PracticeWallet, pool: ZcashPool): Output {
  // The caller sets the amount afterwards on a copy, once the fee is known, as the migration does.
  const address = ownAddressIn(pool, account);
  return { owner: address, address, pool, amount: 0n, memo: '' };
}

const idOf = (raw: Uint8Array) => Buffer.from(sha256(raw)).toString('hex');
