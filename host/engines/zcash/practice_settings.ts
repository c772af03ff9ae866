import type { ZcashCalls } from '#/platform/engines/zcash_calls';
import type { NodeReach } from '../node_reach';

type ByCall<T> = Readonly<Partial<Record<keyof ZcashCalls, T>>>;

/** How the practice engine behaves. Only the process that started the host can say so. */
export interface PracticeSettings extends NodeReach {
  /** Milliseconds from block to block. */
  readonly blockTime?: number;
  /** Blocks that a wallet scans in a second; with 0 a scan stands still until it is cancelled. */
  readonly scanSpeed?: number;
  /** Milliseconds that a call is answered late, after it did its work. A day makes one that hangs. */
  readonly delays?: ByCall<number>;
  /** What calls complain of instead of doing their work, such as "dns error" for `downloadSaplingParams`. */
  readonly failures?: ByCall<string>;
  /** The same, after their work: a broadcast was carried out, and nobody knows. */
  readonly lostAnswers?: ByCall<string>;
  /** Blocks that nodes haven't heard of, by their address. */
  readonly blocksBehind?: Readonly<Record<string, number>>;
  /** Addresses of nodes that serve another chain. */
  readonly forkedNodes?: readonly string[];
  /** Why the network takes no transaction. */
  readonly refusal?: string;
  readonly isIronwoodActive?: boolean;
}
