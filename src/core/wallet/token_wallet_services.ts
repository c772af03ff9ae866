import type { DeviceClock } from '#/platform/clock/device_clock';
import type { FileSystem } from '#/platform/files/file_system';
import type { HttpClientFactory } from '#/platform/http/http_client';
import type { BackgroundJobs } from '#/platform/jobs/background_jobs';
import type { Asset } from '../assets/asset';
import type { NodeFailover } from '../nodes/node_failover';

/** What the wallets of all chains with tokens work with. */
export interface TokenWalletServices {
  readonly clock: DeviceClock;
  readonly files: FileSystem;
  readonly http: HttpClientFactory;
  readonly jobs: BackgroundJobs;
  /** The node to begin with. */
  readonly nodeUrl: string;
  readonly nodeFailover: NodeFailover;
  readonly tokenCatalog: () => readonly Asset[];
  /** What the activity leaves out. Asked each time, so that a change reaches the open wallet. */
  readonly hidesDust: () => boolean;
  readonly hidesUnknownTokens: () => boolean;
  /** Takes in a token that only the history knows. */
  readonly onTokenFound: (token: Asset) => void;
}
