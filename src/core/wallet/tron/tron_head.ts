import type { DeviceClock } from '#/platform/clock/device_clock';
import { StuckNodeException } from '../sync/stuck_node_exception';
import type { TronRefBlock } from './tron_ref_block';

const longestStandstillMs = 60_000;

/** The latest block as the sync saw it. A node whose head stands still is no longer fit to be believed. */
export class TronHead {
  readonly #clock: DeviceClock;
  /** 0 until a block was seen, as the time. */
  #number = 0;
  #timestampMs = 0;
  #highest: { readonly number: number; readonly seenAt: number } | null = null;

  constructor(clock: DeviceClock) {
    this.#clock = clock;
  }

  get number(): number {
    return this.#number;
  }

  get timestampMs(): number {
    return this.#timestampMs;
  }

  observe({ number, timestampMs }: TronRefBlock): void {
    const now = this.#clock.elapsed();
    if (!this.#highest || number > this.#highest.number) {
      this.#highest = { number, seenAt: now };
    }
    const standstillMs = now - this.#highest.seenAt;
    if (standstillMs > longestStandstillMs) {
      throw new StuckNodeException(
        `the node has been stuck at block ${number} for ${Math.trunc(standstillMs / 1000)}s`,
      );
    }
    this.#number = number;
    this.#timestampMs = timestampMs;
  }

  /** Another node answers from now on. */
  forgetNode(): void {
    this.#highest = null;
  }
}
