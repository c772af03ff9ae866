import type { SwapAsset } from '#/core/swaps/swap_asset';
import type { LocalChain } from '../../../practice/bitcoin/local_chain/local_chain';
import type { ReceivedPayment } from '../../../practice/services/paying_chain';
import type { SwapOrder } from '../../../practice/swaps/swap_order';
import type { SwapServer } from '../../../practice/swaps/swap_server';
import type { PaymentWorld } from '../payment_world';
import type { Random } from '../random';
import type { OrderBook } from './order_book';
import type { OrderingPhone } from './ordering_phone';

/** What a person meets who swaps, pays privately or sells. */
export interface OrderScene {
  readonly world: PaymentWorld;
  /** All services. */
  readonly swaps: SwapServer;
  /** Another chain, on which nobody here has a wallet, and its coin. */
  readonly outside: { readonly chain: LocalChain; readonly asset: SwapAsset };
  readonly book: OrderBook;
  /** What the person does and reads. */
  readonly log: string[];
  readonly faults: string[];
  depositsOf(order: SwapOrder): Promise<readonly ReceivedPayment[]>;
  /** New blocks, and all services and wallets go on. */
  goOn(blocks: number): Promise<void>;
  /** Something goes wrong. */
  strike(random: Random): Promise<void>;
  /**
   * Until it has come so far. False: the app has ended by then, or it takes too long. `random`: things go wrong meanwhile, and
   * what takes for ever is a fault.
   */
  waitFor(phone: OrderingPhone, random: Random | null, isDone: () => boolean): Promise<boolean>;
}

/** What somebody does with one kind of order, as its screens say. */
export interface Errand {
  /** They look at the screen, and do one thing that it offers. */
  use(phone: OrderingPhone, random: Random): Promise<void>;
  /** They go to another page, if the screen lets them. */
  leave(phone: OrderingPhone): void;
  /** By what the book knows the order. Null: it isn't paid by a wallet here. */
  keyOf(order: SwapOrder): string | null;
  /** All has healed, and what could go on has done so: what the screens say has to be true. */
  check(phone: OrderingPhone): Promise<void>;
}
