/*
 * Hands each turn to one of several errands, picked by chance, and remembers which errand each
 * order of the shared server came from. What the book knows an order by is then asked of that
 * errand alone.
 */
import type { SwapOrder } from '../../../practice/swaps/swap_order';
import type { Random } from '../random';
import type { Errand, OrderScene } from './order_scene';
import type { OrderingPhone } from './ordering_phone';

/** Several kinds of order at once, which are paid by the same wallet. */
export class MixedErrand implements Errand {
  readonly #scene: OrderScene;
  readonly #errands: readonly Errand[];
  readonly #owners = new Map<SwapOrder, Errand>();

  constructor(scene: OrderScene, errands: readonly Errand[]) {
    this.#scene = scene;
    this.#errands = errands;
  }

  async use(phone: OrderingPhone, random: Random): Promise<void> {
    const errand = this.#errands[random(this.#errands.length)];
    await errand?.use(phone, random);
    // This follows every turn, since an order that was passed over would be put down to the errand
    // of a later turn. The first owner stays.
    for (const order of this.#scene.swaps.orders) {
      if (errand && !this.#owners.has(order)) {
        this.#owners.set(order, errand);
      }
    }
  }

  leave(phone: OrderingPhone): void {
    for (const errand of this.#errands) {
      errand.leave(phone);
    }
  }

  keyOf(order: SwapOrder): string | null {
    return this.#owners.get(order)?.keyOf(order) ?? null;
  }

  async check(phone: OrderingPhone): Promise<void> {
    for (const errand of this.#errands) {
      await errand.check(phone);
    }
  }
}
