/*
 * Plays one seeded run: a funded wallet orders for some steps while troubles strike, then
 * everything is healed and the result is checked. `play` sets up the chains, the server and the
 * first phone, and starts the errand, which gets the run itself as its scene. Each step either
 * uses a phone or strikes, and afterwards the book notes which orders have their deposits. What
 * turns out wrong is collected in `faults` and doesn't end the run, while `log` tells what
 * happened in order.
 */
import { setTimeout as wait } from 'node:timers/promises';
import { onTestFinished, vi } from 'vitest';
import { atomicToDecimal } from '#/core/money/atomic_to_decimal';
import { CuratedSwapAssets } from '#/core/swaps/curated_swap_assets';
import { swapFormattingAsset } from '#/core/swaps/swap_formatting_asset';
import { loadSettings } from '#/features/swap/testing/load_settings';
import { bitcoinCashRules } from '../../../practice/bitcoin/local_chain/bitcoin_cash_rules';
import { LocalChain } from '../../../practice/bitcoin/local_chain/local_chain';
import { rampSettings } from '../../../practice/ramp/ramp_settings';
import { startServer } from '../../../practice/servers/start_server';
import type { SwapOrder } from '../../../practice/swaps/swap_order';
import { SwapServer } from '../../../practice/swaps/swap_server';
import { receivedAt } from '../../../practice/swaps/swap_side';
import { FullDisk } from '../full_disk';
import type { PaymentWorld, Trouble } from '../payment_world';
import { type Random, randomOf } from '../random';
import { OrderBook } from './order_book';
import type { Errand, OrderScene } from './order_scene';
import { OrderingPhone } from './ordering_phone';
import { PaymentsBeside } from './payments_beside';
import { troublesOfServices } from './troubles_of_services';

const steps = 16;
const turnMs = 20;
/**
 * At 20 ms a turn these are at least 8 seconds, after which a screen counts as busy for ever.
 * Without chance `waitFor` stops after 100 turns, or about 2 seconds, and that is no fault.
 */
const longestTurns = 400;
/** So many turns nobody finds a block: most payments end by then. */
const quietTurns = 8;
/** What the wallet has at the beginning. */
const dollars = 1_000;
const patienceMs = 2_000;
const hourMs = 3_600_000;
/**
 * This is 25 hours, so the two of them at the end of `#heal` are 50.
 */
const dayMs = 90_000_000;

/** One kind of order. */
export interface ErrandKind {
  /** Whose wallets can do it, by the names of `paymentWorlds`. */
  readonly chains: readonly string[];
  /** What its services are asked. What is listed twice fails more often. */
  readonly requests: readonly string[];
  readonly start: (scene: OrderScene, phone: OrderingPhone) => Errand | Promise<Errand>;
}

/**
 * Somebody orders again and again while everything goes wrong, and does only what the screens say. Then the world heals, and
 * what was said is held against the chains.
 */
export class OrderRun implements OrderScene {
  readonly faults: string[] = [];
  readonly log: string[];
  readonly world: PaymentWorld;
  readonly swaps: SwapServer;
  readonly outside: OrderScene['outside'];
  readonly book: OrderBook;
  readonly #phrase: string;
  readonly #phones: OrderingPhone[];
  readonly #troubles: readonly Trouble[];
  readonly #disk = new FullDisk();
  /**
   * Fields are set before the body of the constructor runs, so the run is handed over here while
   * its world is still undefined. That works because `PaymentsBeside` only keeps it, and reads the
   * scene when somebody pays.
   */
  readonly #beside = new PaymentsBeside(this);
  #errand: Errand | null = null;

  private constructor(
    { log, outside, swaps, world }: Pick<OrderScene, 'log' | 'outside' | 'swaps' | 'world'>,
    { phone, phrase }: { readonly phone: OrderingPhone; readonly phrase: string },
    requests: readonly string[],
  ) {
    this.log = log;
    this.outside = outside;
    this.swaps = swaps;
    this.world = world;
    this.book = new OrderBook(world.clock);
    this.#phones = [phone];
    this.#phrase = phrase;
    // `#usualTroubles` reads `world`, so it has to come after the fields above. The usual troubles
    // go in twice, and each comes up twice as often as the same entry would among the world's own.
    const usual = [...this.#usualTroubles(), ...troublesOfServices(swaps, outside.asset, requests)];
    this.#troubles = [...world.troubles, ...usual, ...usual];
  }

  static async play(seed: number, world: PaymentWorld, kind: ErrandKind, log: string[]): Promise<OrderRun> {
    const owner = await OrderingPhone.start('first', world, null);
    const { wallet } = owner.phone;
    const { coin } = wallet;
    await world.fund(wallet);
    await world.mine(world.finalAfter);
    await world.sync(wallet);
    // From here on `Date.now` follows the clock of the world, and the server and settings below
    // start with that time already.
    letServicesLiveIn(world);
    const isBitcoin = coin.name === 'bitcoin';
    const asset = CuratedSwapAssets.byKey(isBitcoin ? 'BCH:BCH' : 'BTC:BTC');
    if (!asset) {
      throw new Error('There is nothing to swap for');
    }
    // A bitcoin wallet swaps with bitcoin cash, and all others with bitcoin, so the outside chain
    // is never the wallet's own.
    const outside = { chain: new LocalChain(isBitcoin ? bitcoinCashRules : undefined), asset };
    const chains = { [coin.name]: world.chain, [isBitcoin ? 'bitcoinCash' : 'bitcoin']: outside.chain };
    const swaps = await startServer(new SwapServer({ chains, tell: (line) => log.push(`  ${line}`) }));
    await loadSettings({ ...swaps.settings, ...rampSettings(null) });
    const own = CuratedSwapAssets.defaultFor(coin);
    const has = (await wallet.getBalances()).get(swapFormattingAsset(own).id)?.total ?? 0n;
    // The price makes the whole balance worth 1,000 dollars, whatever the coin. With 2.5 coins,
    // one costs 1,000 / 2.5 = 400 dollars.
    swaps.prices.dollars.set(own.ticker, dollars / Number(atomicToDecimal(has, own.decimals)));
    const run = new OrderRun({ log, outside, swaps, world }, owner, kind.requests);
    await run.#play(seed, await kind.start(run, owner.phone));
    return run;
  }

  /**
   * The functions of the scene that are fields keep their `this` when somebody takes them out of
   * it, as `PaymentsBeside` does with `waitFor`.
   */
  readonly waitFor: OrderScene['waitFor'] = async (phone, random, isDone) => {
    const { app } = phone;
    // One wait in six ends with a kill after less than 60 ms. Without `random` the call gives
    // undefined, which is never 0, so neither this nor the strike below happens.
    if (random?.(6) === 0) {
      await wait(random(turnMs * 3));
      this.log.push('killed meanwhile');
      await this.#kill();
      return false;
    }
    if (random?.(4) === 0) {
      await this.strike(random);
    }
    for (let turn = 0; turn < (random ? longestTurns : 100); turn += 1) {
      // Killing, locking and restoring all give the phone a new app. What the caller waits for
      // belongs to the old one, so there is no use in waiting on. This comes before `isDone`, so
      // an ended app never counts as done.
      if (phone.app !== app) {
        return false;
      }
      if (isDone()) {
        return true;
      }
      await wait(turnMs);
      // The first blocks come at turn 16, then at every eighth turn. If payments are final after
      // 30 blocks, 3 are mined each time, and 1 if they are final after 10.
      if (random && turn > quietTurns && turn % quietTurns === 0) {
        await this.world.mine(Math.ceil(this.world.finalAfter / 10)); // About a minute, or one block.
      }
    }
    if (random) {
      this.faults.push(`the ${phone.name} phone is busy for ever`);
    }
    return false;
  };

  readonly strike = async (random: Random): Promise<void> => {
    const [name, strike] = this.#troubles[random(this.#troubles.length)] ?? ['nothing', () => {}];
    try {
      // A trouble that fails is only logged, not counted as a fault, and the run goes on with the
      // next step.
      this.log.push(`${name} ${(await strike(random)) ?? ''}`);
    } catch (error) {
      this.log.push(`${name}: ${error}`);
    }
  };

  readonly goOn = async (blocks: number): Promise<void> => {
    // The orders are looked at before the new blocks too, so that the book has a recent time for
    // those still without a deposit. Then the chains move, then the services, and the wallets
    // last, so that they can see what the others did.
    await this.#noteOrders();
    await this.world.mine(blocks);
    this.outside.chain.mine(1);
    await this.swaps.advance();
    for (const phone of this.#phones) {
      await this.#sync(phone);
    }
    await this.#noteOrders();
  };

  readonly depositsOf = ({ terms }: SwapOrder) => receivedAt(terms.from, terms.depositAddress);

  async #play(seed: number, errand: Errand): Promise<void> {
    this.#errand = errand;
    for (let step = 0; step < steps; step += 1) {
      // What a step takes from chance is nothing to the next one, so a changed step leaves the others as they were.
      const random = randomOf(seed, step);
      // One time in four it is the last phone, else the first. As long as there is one phone, both
      // are the same.
      const phone = this.#phones[random(4) === 0 ? this.#phones.length - 1 : 0];
      // Twelve steps of twenty use the screens, and the other eight bring trouble.
      if (phone && random(20) < 12) {
        await errand.use(phone, random);
      } else {
        await this.strike(random);
      }
      await this.#noteOrders();
    }
    await this.#heal();
    await this.#check(errand);
  }

  /**
   * Most entries are weighted by being listed again, as "a block" is here. The clock that is set
   * jumps five hours: `random(2)` gives 0 or 1, so the factor is -0.5 or 0.5 of ten hours.
   */
  #usualTroubles(): readonly Trouble[] {
    const { clock, finalAfter } = this.world;
    const goOn = (blocks: number) => () => this.goOn(blocks);
    return [
      ['a lost answer', async () => void (await this.world.loseAnswers())],
      ['a block', goOn(1)],
      ['a block', goOn(1)],
      ['many blocks', goOn(finalAfter)],
      ['killed', () => this.#kill()],
      ['locked and unlocked', () => this.#lock()],
      ['another page', () => this.#phones.forEach((phone) => void this.#errand?.leave(phone))],
      ['the second phone', () => this.#takeSecond()],
      ['deleted and restored', () => this.#restore()],
      [
        'an ordinary payment',
        (random) => {
          const phone = this.#phones[random(this.#phones.length)];
          return phone && this.#beside.pay(phone, random);
        },
      ],
      ['the disks are full', () => this.#fillDisks(true)],
      ['the clock is set', (random) => clock.setWall(clock.now() + (random(2) - 0.5) * 36_000_000)],
      ['the disks have space', () => this.#fillDisks(false)],
      [
        'time passes',
        async (random) => {
          const ms = [3_000, 61_000, 600_000, 90_000_000][random(4)] ?? 0;
          // Of the four spans only the longest, 25 hours, is over an hour and brings a block
          // first.
          if (ms > hourMs) {
            await this.goOn(1); // The wallets sleep, and the chain doesn't.
          }
          clock.advance(ms);
          await this.#noteOrders();
          return ms;
        },
      ],
    ];
  }

  #fillDisks(areFull: boolean): void {
    if (areFull) {
      this.#disk.fill();
    } else {
      this.#disk.empty();
    }
    for (const phone of this.#phones) {
      phone.setFull(areFull);
    }
  }

  #sync({ wallet }: OrderingPhone): Promise<unknown> {
    // While things are broken a sync may not end, so nobody waits longer than 2 seconds for it.
    // The sync itself isn't stopped by that.
    return Promise.race([this.world.sync(wallet), wait(patienceMs)]);
  }

  async #kill(): Promise<void> {
    await this.world.kill();
    for (const phone of this.#phones) {
      await phone.reopenKilled();
      // Reopening gives the phone new preferences that know nothing of a full disk, so they have
      // to be told again.
      phone.setFull(this.#disk.isFull);
      await this.#sync(phone);
    }
  }

  async #lock(): Promise<void> {
    for (const phone of this.#phones) {
      await phone.lock();
      await this.#sync(phone);
    }
  }

  /** It has the same phrase, and gets the history of swaps by the backup. */
  async #takeSecond(): Promise<void> {
    const [first, known] = this.#phones;
    if (!first) {
      return;
    }
    // The second phone is made once and kept. Later calls only exchange the swaps, in both
    // directions.
    const second = known ?? (await OrderingPhone.start('second', this.world, this.#phrase)).phone;
    if (!known) {
      this.#phones.push(second);
      await this.#sync(second);
    }
    await second.takeSwapsOf(first);
    await first.takeSwapsOf(second);
  }

  async #restore(): Promise<void> {
    const [first] = this.#phones;
    // Restoring gives the phone fresh preferences that can be written, which wouldn't fit a disk
    // that is full. Its payments are forgotten first, as the new wallet can't tell which of them
    // failed.
    if (first && !this.#disk.isFull) {
      this.#beside.forget(first);
      await first.restoreWallet(this.#phrase);
      await this.#sync(first);
    }
  }

  async #noteOrders(): Promise<void> {
    for (const order of this.swaps.orders) {
      // The time is taken before the questions to the chain, so a deposit that arrives while they
      // are answered isn't taken for one that was missing later than it was.
      const lookedAt = this.world.clock.elapsed();
      const hasLeft =
        (await this.depositsOf(order)).length > 0 ||
        (await this.world.isUnderWay?.(order.terms.depositAddress)) === true;
      if (this.book.note(order, hasLeft, lookedAt)) {
        this.log.push(`${order.terms.id} has its deposit, and is "${order.step}"`);
      }
    }
  }

  /**
   * The order matters: first nothing fails any more, then six rounds of 61 seconds and a block let
   * everything catch up. Only then does over an hour pass at once, followed by enough blocks to
   * make final what was still sent.
   */
  async #heal(): Promise<void> {
    this.log.push('all heals');
    this.#fillDisks(false);
    this.swaps.fate = null;
    this.swaps.lie = null;
    this.swaps.faults = {};
    await this.world.heal();
    for (let turn = 0; turn < 6; turn += 1) {
      this.world.clock.advance(61_000);
      await this.goOn(1);
    }
    this.world.clock.advance(hourMs + 100_000); // What nobody has by now never leaves any more.
    await this.goOn(this.world.finalAfter);
    for (let turn = 0; turn < 6; turn += 1) {
      await this.goOn(1);
    }
    // Private payments that nobody pays end by then, also those from when the clock was ahead.
    this.world.clock.advance(2 * dayMs);
    // The phones exchange their swaps once more, so that each is checked with what the other
    // learned last.
    if (this.#phones.length > 1) {
      await this.#takeSecond();
    }
  }

  async #check(errand: Errand): Promise<void> {
    for (const order of this.swaps.orders) {
      const key = errand.keyOf(order);
      if (key !== null) {
        const faults = this.book.faultsOf(key, order, await this.depositsOf(order));
        this.faults.push(...faults.map((fault) => `${order.terms.id} ${fault}`));
      }
    }
    for (const phone of this.#phones) {
      await errand.check(phone);
      await this.#beside.check(phone);
    }
    await this.#checkBalances();
  }

  /** Each phone has to show what a new one finds with the same phrase. */
  async #checkBalances(): Promise<void> {
    // This sync has no limit, because its result is the measure for all the other phones.
    const { phone: newPhone } = await OrderingPhone.start('new', this.world, this.#phrase);
    await this.world.sync(newPhone.wallet);
    const truth = await totalOf(newPhone);
    for (const phone of this.#phones) {
      const shown = await totalOf(phone);
      if (shown !== truth) {
        this.faults.push(`the ${phone.name} phone shows ${shown}, and a new one ${truth}`);
      }
    }
  }
}

/** The sum of all coins and tokens. */
async function totalOf({ wallet }: OrderingPhone): Promise<bigint> {
  return [...(await wallet.getBalances()).values()].reduce((sum, { total }) => sum + total, 0n);
}

/** Their clock is the one of the wallets that only grows. */
function letServicesLiveIn({ clock }: PaymentWorld): void {
  // If the wall clock shows 1,000,000 and 40,000 have elapsed, `start` is 960,000. After 61,000
  // more, `Date.now` gives 1,061,000, even if somebody has set the wall clock meanwhile.
  const start = clock.now() - clock.elapsed();
  const now = vi.spyOn(Date, 'now').mockImplementation(() => start + clock.elapsed());
  onTestFinished(() => now.mockRestore());
}
