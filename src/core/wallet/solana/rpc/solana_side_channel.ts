import { heliusNode } from '#/config/preset_nodes';
import type { DeviceClock } from '#/platform/clock/device_clock';
import type { HttpClientFactory } from '#/platform/http/http_client';
import { rejectedHeliusKeys } from './rejected_helius_keys';
import { SolanaCooldownRpc } from './solana_cooldown_rpc';
import type { SolanaRpc } from './solana_rpc';
import { SolanaRpcClient } from './solana_rpc_client';

interface SolanaSideChannelParts {
  readonly clock: DeviceClock;
  readonly http: HttpClientFactory;
  readonly heliusApiKey: string;
  /** The address of our own proxy, which has a key. Empty: there is none. */
  readonly proxyRpcUrl: string;
}

/** A service that answers what plain nodes don't, or only slowly. The wallet does without it where there is none. */
export class SolanaSideChannel {
  readonly #heliusApiKey: string;
  readonly #helius: SolanaRpc;
  readonly #proxy: SolanaCooldownRpc | null;

  constructor({ clock, heliusApiKey, http, proxyRpcUrl }: SolanaSideChannelParts) {
    this.#heliusApiKey = heliusApiKey;
    this.#helius = new SolanaRpcClient(http, `${heliusNode.scheme}://${heliusNode.address}`, heliusApiKey);
    this.#proxy =
      proxyRpcUrl === '' ? null : new SolanaCooldownRpc(new SolanaRpcClient(http, proxyRpcUrl), clock);
  }

  /** Null: there is none at this moment. */
  get current(): SolanaRpc | null {
    if (this.#heliusApiKey !== '' && !rejectedHeliusKeys.has(this.#heliusApiKey)) {
      return this.#helius;
    }
    return this.#proxy?.coolingDown ? null : this.#proxy;
  }

  close(): void {
    this.#helius.close();
    this.#proxy?.close();
  }
}
