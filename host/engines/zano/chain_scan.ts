import { isNodeLost } from '../node_reach';
import type { PracticeSettings } from './practice_settings';

const blocksPerSecond = 500_000;

/**
 * A wallet's way through the chain. Nothing runs in the background: whoever asks how far it is moves it to where it
 * would have come by now.
 */
export class ChainScan {
  #position: number;
  #start: number;
  #node: string | null = null;
  #isRunning = false;
  #isConnected = false;
  #speed = 0;
  #chainHeight = 0;
  #movedAt = Date.now();

  constructor(height: number) {
    this.#position = height;
    this.#start = height;
  }

  /** The wallet knows all blocks up to here. */
  get height(): number {
    return Math.floor(this.#position);
  }

  get isConnected(): boolean {
    return this.#isConnected;
  }

  /** It goes on when the node is lost: the wallet still has blocks to read. */
  get isInLongRefresh(): boolean {
    return this.#isRunning && this.height < this.#chainHeight;
  }

  bind(node: string): void {
    this.#node = node;
    this.#chainHeight = 0;
  }

  run(): void {
    if (!this.#isRunning) {
      this.#isRunning = true;
      this.#movedAt = Date.now();
    }
  }

  move(chainHeight: number, settings: PracticeSettings): void {
    const { scanSpeed = blocksPerSecond } = settings;
    // Also a look in the same millisecond gets on, or a fast scan would break off when the node is lost right after it.
    const seconds = Math.max(Date.now() - this.#movedAt, 1) / 1000;
    this.#movedAt = Date.now();
    this.#speed = 0;
    this.#isConnected = this.#node !== null && !isNodeLost(settings, this.#node);
    if (!this.#isConnected) {
      return;
    }
    this.#chainHeight = chainHeight;
    if (!this.#isRunning) {
      return;
    }
    this.#position = Math.min(this.#position + seconds * scanSpeed, chainHeight);
    if (this.isInLongRefresh) {
      this.#speed = scanSpeed;
    } else {
      this.#start = chainHeight;
    }
  }

  get status() {
    const missing = this.#chainHeight - this.#start;
    const isDone = this.height >= this.#chainHeight;
    return {
      current_wallet_height: this.height,
      current_daemon_height: this.#chainHeight,
      wallet_state: isDone ? 2 : 1,
      is_in_long_refresh: this.isInLongRefresh,
      is_daemon_connected: this.#isConnected,
      sync_speed: this.#speed,
      progress: isDone ? 100 : Math.floor(((this.height - this.#start) / missing) * 100),
    };
  }
}
