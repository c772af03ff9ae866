/*
 * Measures the preset nodes of a coin and moves the wallet to the best one if that is worth it.
 * `run` starts one pick per coin and shares it with later callers; `#pick` probes and ranks,
 * `#decide` compares the best node with the active one, and `#apply` reconnects and then stores
 * the choice. The user can choose a node during any of the waits, so the code asks for that again
 * after them. `pending` and `pendingMs` let others wait for the picks under way.
 */
import { withTimeLimit } from '#/toolkit/timers';
import type { CoinType } from '../coins/coin_type';
import type { NetworkInfo } from '../network/network_info';
import { AppLogger } from '../utils/logger';
import { isMeaningfullyFaster } from './is_meaningfully_faster';
import type { NodeChoices } from './node_choices';
import type { NodeLatencyProbe } from './node_latency_probe';
import { nodesForCoin } from './node_presets';
import type { NodeProbeResult } from './node_probe_result';
import type { NodeReconnector } from './node_reconnector';
import { rankNodes } from './rank_nodes';

const deadlineMs = 3_000;
const retryDeadlineMs = 6_000;
const networkCheckMs = 500;
const enoughHealthy = 3;

interface PickOptions {
  /** Probes once more, with more patience, when no node is healthy. */
  readonly allowRetry: boolean;
}

/** Finds the fastest preset of a coin and moves to it when that is worth it. A choice of the user always wins. */
export class AutomaticNodePick {
  readonly #choices: NodeChoices;
  readonly #probe: NodeLatencyProbe;
  readonly #networkInfo: NetworkInfo;
  readonly #reconnector: NodeReconnector;
  readonly #running = new Map<CoinType, Promise<void>>();
  /**
   * Means something only while `#running` has entries; the next pick after a quiet time sets it
   * anew.
   */
  #runningSince = 0;

  constructor(
    choices: NodeChoices,
    services: {
      readonly probe: NodeLatencyProbe;
      readonly networkInfo: NetworkInfo;
      readonly reconnector: NodeReconnector;
    },
  ) {
    this.#choices = choices;
    this.#probe = services.probe;
    this.#networkInfo = services.networkInfo;
    this.#reconnector = services.reconnector;
  }

  /** Resolves when all running picks have ended. Null when none runs. */
  get pending(): Promise<void> | null {
    // Covers the picks that run at this moment; one that begins later is not waited for.
    return this.#running.size === 0 ? null : Promise.all(this.#running.values()).then(() => {});
  }

  /** Milliseconds since the first of them began. */
  get pendingMs(): number {
    return this.#running.size === 0 ? 0 : performance.now() - this.#runningSince;
  }

  /** One at a time for each coin: who comes later gets the running one. */
  run(coin: CoinType, { allowRetry }: PickOptions): Promise<void> {
    const running = this.#running.get(coin);
    if (running) {
      return running;
    }
    if (this.#running.size === 0) {
      this.#runningSince = performance.now();
    }
    // `finally` runs its callback later, never during this statement, so the entry is set below
    // before it can be removed, even when the pick ends at once.
    const pick = this.#pick(coin, allowRetry).finally(() => this.#running.delete(coin));
    this.#running.set(coin, pick);
    return pick;
  }

  async #pick(coin: CoinType, allowRetry: boolean): Promise<void> {
    if (this.#choices.isUsers(coin)) {
      return;
    }
    let ranked = rankNodes(
      await this.#probe.probeAll(nodesForCoin(coin), {
        deadline: deadlineMs,
        settleAfterHealthy: enoughHealthy,
        settleRequiresAddresses: new Set([this.#choices.activeNode(coin).address]),
      }),
    );
    // The network check comes last because it can take up to 500 ms. Without a network a second
    // probe would find nothing either.
    if (ranked.length === 0 && allowRetry && !this.#choices.isUsers(coin) && (await this.#isNetworkUp())) {
      AppLogger.i(
        `Node auto-pick (${coin.name}): nothing healthy within ${deadlineMs} ms; retrying at ${retryDeadlineMs} ms.`,
      );
      // No early settling this time: the longer deadline is the only limit given.
      ranked = rankNodes(await this.#probe.probeAll(nodesForCoin(coin), { deadline: retryDeadlineMs }));
    }
    if (!this.#choices.isUsers(coin)) {
      await this.#decide(coin, ranked);
    }
  }

  /** Not knowing counts as up. */
  async #isNetworkUp(): Promise<boolean> {
    try {
      return await withTimeLimit(this.#networkInfo.isConnected(), networkCheckMs, () => true);
    } catch {
      return true;
    }
  }

  async #decide(coin: CoinType, ranked: readonly NodeProbeResult[]): Promise<void> {
    const active = this.#choices.activeNode(coin);
    const [best] = ranked;
    if (!best) {
      AppLogger.w(
        `Node auto-pick (${coin.name}): no healthy preset answered; keeping ${active.address} and retrying next launch.`,
      );
      return;
    }
    const current = ranked.find(({ node }) => node.address === active.address);
    // There are three reasons to move: nothing was ever selected, the active node is not among the
    // healthy ones, or the best is clearly faster. With no selection yet, the best is applied even
    // if it is the active node, which stores it.
    if (!this.#choices.hasSelection(coin) || !current || isMeaningfullyFaster(best, current)) {
      await this.#apply(best);
    }
  }

  async #apply({ node, latencyMs }: NodeProbeResult): Promise<void> {
    const { coin, label, address } = node;
    try {
      // Reconnecting comes before storing, so a node that can't be connected to never becomes the
      // selection.
      await this.#reconnector.reconnect(node);
      // The user may have chosen during the reconnect, and storing 'auto' now would overwrite that
      // choice.
      if (this.#choices.isUsers(coin)) {
        return;
      }
      await this.#choices.select(node, 'auto');
      AppLogger.i(`Node auto-pick: ${coin.name} → ${label} (${address}, ${latencyMs} ms).`);
    } catch (error) {
      // Read again, as the active node may have changed since the pick began. The error ends here,
      // so the pick still resolves for those who wait for it.
      const active = this.#choices.activeNode(coin);
      AppLogger.e(`Node auto-pick failed to apply ${address}; keeping ${active.address}`, error);
    }
  }
}
