/*
 * Plays a seeded run of payments and troubles, then compares three accounts of it: what each
 * `PaymentOrder` was told, what the wallet shows, and what the chain holds. `play` takes its
 * random steps first, and each later stage ends in a check only after the world has healed or
 * settled, since unfinished payments would look like faults. `#pay` turns every outcome into a
 * call on its order, which is how the order knows what its payees may have got. Differences go to
 * `faults` and don't stop the run; `log` tells what led to them.
 */
import { setTimeout as wait } from 'node:timers/promises';
import { BroadcastUncertainException, ReplacedPaymentException } from '#/core/error/transaction_errors';
import type { PendingTransaction } from '#/core/wallet/pending_transaction';
import { AppKilled, PayingDevice } from './paying_device';
import { PaymentOrder } from './payment_order';
import type { PaymentWorld, Trouble } from './payment_world';
import { type Random, randomOf } from './random';

const steps = 14;
const turnMs = 20;
/** Where nothing goes wrong, no busy machine lets a bill run out. */
const calmTurnMs = 1_000;
/** Bills end so long after they were made. */
const billMs = 1_200_000;
/** Some wallets try it three times, a minute and a half each, before they say that they don't know. */
const longestTurns = 400;
const notYet = Symbol('not yet');
/** Nobody was told anything: the app was killed. */
const cutShort = Symbol('cut short');

type Outcome = { readonly id: string } | { readonly error: unknown } | typeof cutShort;

/**
 * Somebody pays again and again while everything goes wrong. Then the world heals, and what the user was told is held
 * against the chain.
 */
export class PaymentRun {
  /** What the user was told and isn't so. */
  readonly faults: string[] = [];
  /**
   * Belongs to the caller and is added to in place, so it can be read even when `play` rejects.
   */
  readonly log: string[];
  readonly #world: PaymentWorld;
  readonly #device: PayingDevice;
  readonly #troubles: readonly Trouble[];
  readonly #orders: PaymentOrder[] = [];
  /** So that no two payments are equal. */
  #payments = 0n;

  private constructor(world: PaymentWorld, device: PayingDevice, log: string[]) {
    this.#world = world;
    this.#device = device;
    this.log = log;
    // The troubles of the world are listed twice, so each of its entries is drawn twice as often
    // as one of the usual entries.
    this.#troubles = [...world.troubles, ...world.troubles, ...this.#usualTroubles()];
  }

  static async play(seed: number, world: PaymentWorld, log: string[]): Promise<PaymentRun> {
    const run = new PaymentRun(world, await PayingDevice.start(world), log);
    for (let step = 0; step < steps; step += 1) {
      // What a step takes from chance is nothing to the next one, so a changed step leaves the others as they were.
      await run.#step(randomOf(seed, step));
    }
    await run.#heal();
    await run.#check();
    await run.#payAgain();
    await run.#check();
    // The steps used the numbers 0 to 13, so 14 gives this stage a chance of its own.
    await run.#payAll(randomOf(seed, steps));
    await run.#check();
    return run;
  }

  async #step(random: Random): Promise<void> {
    // Of 20 throws, 0 pays a new order twice at once, 1 to 5 pay a new one, 6 to 11 an open one,
    // 12 any earlier one, and 13 to 19 strike. Where there is no order to pick, a new one is made.
    const dice = random(20);
    const open = this.#orders.filter(({ isOpen }) => isOpen);
    const order =
      dice < 6
        ? undefined
        : dice < 12
          ? open[random(open.length)]
          : this.#orders[random(this.#orders.length)];
    if (dice >= 13) {
      await this.#strike(random);
    } else if (dice === 0) {
      const twice = await this.#newOrder();
      await Promise.all([this.#pay(twice, random), this.#pay(twice, random)]);
    } else {
      await this.#pay(order ?? (await this.#newOrder()), random);
    }
  }

  async #newOrder(): Promise<PaymentOrder> {
    const place = this.#orders.length;
    // Orders at even places have no bill, those at odd places do: the second one gets `bill 1`.
    const order = new PaymentOrder(await this.#world.payee(), place % 2 === 0 ? '' : `bill ${place}`);
    this.#orders.push(order);
    return order;
  }

  /** `random`: things go wrong meanwhile. */
  async #pay(order: PaymentOrder, random: Random | null, paysAll = false): Promise<void> {
    // Counted before the first `await`, so two payments that start together still get different
    // numbers and amounts.
    this.#payments += 1n;
    const name = `#${this.#orders.indexOf(order)}.${this.#payments}`;
    // Taken before the building, so it is the end of the app that builds this payment. Read after
    // a strike that killed the app, it would be that of the next app, and the commit of a dead
    // wallet might be awaited in vain.
    const { end } = this.#device;
    const { clock } = this.#world;
    let transaction: PendingTransaction;
    try {
      const amount = paysAll ? 'all' : this.#world.amount + this.#payments;
      if (order.bill !== '') {
        order.payees.push(await this.#world.payee()); // As services do.
      }
      const terms = order.bill === '' ? {} : { paysFor: order.bill, until: clock.now() + billMs };
      transaction = await this.#device.build(order.payees.at(-1) ?? '', amount, terms);
    } catch (error) {
      this.log.push(`${name} not built: ${error}`);
      // Even a failed build can bring news: if it says that an earlier payment has arrived, the
      // order counts that one as sent.
      this.#note(order.onRefused(error));
      return;
    }
    // "Max" has no number until the transaction is built, so the order is told this amount and not
    // the one asked for.
    const { amount } = transaction;
    if (random?.(4) === 0) {
      await this.#strike(random);
    }
    if (random?.(10) === 0) {
      this.log.push(`${name} given up`);
      void transaction.discard();
      return;
    }
    // Both ends become values, so `sending` doesn't reject, and a kill can be told from a refusal.
    const sending: Promise<Outcome> = Promise.race([transaction.commit(), end]).then(
      (id) => ({ id }),
      (error) => (error instanceof AppKilled ? cutShort : { error }),
    );
    // The user reads it at once, whatever else goes wrong by then.
    const read = sending.then((outcome) => {
      if (outcome === cutShort) {
        this.log.push(`${name} ${transaction.id} cut short`);
        order.onUnclear({ id: transaction.id, amount });
      } else if ('id' in outcome) {
        this.log.push(`${name} ${outcome.id} sent`);
        order.onSent(outcome.id, amount);
      } else if (outcome.error instanceof BroadcastUncertainException) {
        this.log.push(`${name} ${transaction.id} unclear: ${outcome.error}`);
        order.onUnclear({ id: outcome.error.txId ?? transaction.id, amount });
      } else {
        this.log.push(`${name} ${transaction.id} refused: ${outcome.error}`);
        if (outcome.error instanceof ReplacedPaymentException) {
          const { txId } = outcome.error;
          // The replaced payment may belong to another order than the one being paid. If that
          // order was told 105 was sent, its payees may now have 0 or 105.
          this.#orders.find(({ sentIds }) => sentIds.includes(txId))?.onOutbid(txId);
        }
        this.#note(order.onRefused(outcome.error));
      }
    });
    await this.#passTime(read, random);
    // After a kill, `#passTime` returns without waiting for the payment. Without this line the
    // next step could begin before the order has heard of its outcome.
    await read;
  }

  /** Until a payment has ended. */
  async #passTime(payment: Promise<void>, random: Random | null): Promise<void> {
    // Without `random` the call gives undefined, which is never 0, so calm payments meet neither
    // kills nor strikes.
    if (random?.(6) === 0) {
      await wait(random(turnMs));
      await this.#device.kill();
      this.log.push('killed meanwhile');
      return;
    }
    if (random?.(4) === 0) {
      await this.#strike(random);
    }
    for (let turn = 0; turn < longestTurns; turn += 1) {
      // Hides the counter of the loop only inside this block. 400 turns of 20 ms make 8 seconds,
      // and calm ones 400 seconds, with three blocks mined after each turn that passes.
      const turn = wait(random ? turnMs : calmTurnMs, notYet);
      if ((await Promise.race([payment, turn])) !== notYet) {
        return;
      }
      await this.#world.mine(3);
    }
    // The kill that follows also rejects `end`, so the payment is noted as cut short and `#pay`
    // can finish.
    this.faults.push('a payment takes for ever');
    await this.#device.kill();
  }

  async #strike(random: Random): Promise<void> {
    const [name, strike] = this.#troubles[random(this.#troubles.length)] ?? ['nothing', () => {}];
    // Troubles may fail, for instance when the app is killed during a pass. That goes to the log
    // and is no fault.
    try {
      this.log.push(`${name} ${(await strike(random)) ?? ''}`);
    } catch (error) {
      this.log.push(`${name}: ${error}`);
    }
  }

  #usualTroubles(): readonly Trouble[] {
    const { clock, finalAfter } = this.#world;
    const device = this.#device;
    // `void` drops what the world returns, so the log gets the name alone.
    const loseAnswers = async () => void (await this.#world.loseAnswers());
    const mine = (blocks: number) => async () => {
      await this.#world.mine(blocks);
      await device.sync();
    };
    return [
      ['a lost answer', loseAnswers],
      ['a lost answer', loseAnswers],
      ['a block', mine(1)],
      ['a block', mine(1)],
      ['two blocks', mine(2)],
      ['many blocks', mine(finalAfter)],
      ['a pass', () => device.sync()],
      ['the activity', async () => `${(await device.rows()).length}`],
      ['locked and unlocked', () => device.reopen()],
      ['killed', () => device.kill()],
      ['the disk is full', () => device.disk.fill()],
      ['the disk has space', () => device.disk.empty()],
      ['the second device pays', () => device.payFromSecond()],
      [
        'time passes',
        (random) => {
          // Three seconds, 61 seconds, ten minutes or 25 hours. Of these only the last outlasts
          // the 20 minutes of a bill by itself.
          const ms = [3_000, 61_000, 600_000, 90_000_000][random(4)] ?? 0;
          clock.advance(ms);
          return ms;
        },
      ],
      ['the clock is set', (random) => clock.setWall(clock.now() + (random(2) - 0.5) * 36_000_000)],
    ];
  }

  async #heal(): Promise<void> {
    this.log.push('all heals');
    this.#device.disk.empty();
    await this.#world.heal();
    for (let turn = 0; turn < 4; turn += 1) {
      this.#world.clock.advance(61_000);
      await this.#settle(1);
    }
    // By now whatever was paid is final or known to have failed, which `#check` relies on when it
    // calls a row without confirmations a fault.
    await this.#settle(this.#world.finalAfter);
    await this.#settle(1);
  }

  async #settle(blocks: number): Promise<void> {
    await this.#world.mine(blocks);
    await this.#device.sync();
    await this.#device.rows();
    await this.#device.sync();
  }

  /** Whoever was left in doubt orders again, and somebody new. */
  async #payAgain(): Promise<void> {
    // Three open orders at most and a new one, with up to four attempts each, make no more than 16
    // payments.
    const open = this.#orders.filter(({ isOpen }) => isOpen).slice(0, 3);
    for (const order of [...open, await this.#newOrder()]) {
      // It may read first what became of earlier payments, one by one: an app that is killed within moments has told of none.
      for (let attempt = 0; attempt < 4 && order.isOpen; attempt += 1) {
        await this.#pay(order, null);
        await this.#settle(1);
      }
      if (order.isOpen) {
        this.faults.push(`#${this.#orders.indexOf(order)} can't be paid any more`);
      }
    }
    await this.#settle(this.#world.finalAfter);
    await this.#settle(1);
  }

  /** "Max", and once more when its end is unclear. */
  async #payAll(random: Random): Promise<void> {
    const order = await this.#newOrder();
    await this.#world.loseAnswers();
    // Stops as soon as the order hears of a sent payment. One that is still open after three
    // attempts is no fault here, but its doubtful amounts count in the next check.
    for (let attempt = 0; attempt < 3 && order.isOpen; attempt += 1) {
      await this.#pay(order, random, true);
    }
    await this.#heal();
  }

  async #check(): Promise<void> {
    const rows = await this.#device.rows();
    const failed = new Set(rows.filter(({ purpose }) => purpose === 'failed').map(({ txId }) => txId));
    for (const [place, order] of this.#orders.entries()) {
      // An order with a bill gets another payee for each attempt, so only the sum over all of them
      // tells what was paid for it.
      const amounts = await Promise.all(order.payees.map((payee) => this.#world.received(payee)));
      const received = amounts.reduce((sum, amount) => sum + amount, 0n);
      // With 101 sent and then 102 and 103 in doubt, 101, 203 and 204 are allowed, as at most one
      // doubtful payment may have arrived. If the 101 failed, it is 0, 102 or 103.
      const allowed = order.allowed(failed);
      if (!allowed.has(received)) {
        this.faults.push(`#${place} got ${received}, but the user was told ${[...allowed].join(' or ')}`);
      }
      const standing = order.bill === '' ? null : this.#device.whatBecameOf(order.bill);
      // Once something was received, every standing but `sent` is a fault; with nothing received,
      // every one but `unsent`. A bill that the wallet knows nothing of is passed over.
      if (standing && standing.kind !== (received > 0n ? 'sent' : 'unsent')) {
        this.faults.push(`#${place} got ${received}, but its screen says "${standing.kind}"`);
      }
      for (const id of order.sentIds) {
        // Only outgoing rows count. A sent payment has to be there exactly once, or may be missing
        // if the user was told that another takes its place.
        const count = rows.filter(({ incoming, txId }) => txId === id && !incoming).length;
        if (count !== 1 && !(count === 0 && order.mayBeReplaced(id))) {
          this.faults.push(`#${place} ${id} is ${count} times in the activity`);
        }
      }
    }
    const pending = rows.filter(({ confirmations, txId }) => confirmations === 0 && !failed.has(txId));
    this.faults.push(...pending.map(({ txId }) => `${txId} is still pending`));
    const { held, shown } = await this.#device.balance();
    if (shown !== held) {
      this.faults.push(`the balance is ${shown}, and ${held} on the chain`);
    }
  }

  #note(fault: string | null): void {
    if (fault) {
      this.faults.push(fault);
    }
  }
}
