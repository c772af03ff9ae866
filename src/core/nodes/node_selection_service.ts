import type { Stream } from '#/toolkit/stream';
import { CoinType } from '../coins/coin_type';
import type { NetworkInfo } from '../network/network_info';
import type { AppPreferences } from '../preferences/stored_keys';
import type { ProfileBound } from '../profile_bound/profile_bound';
import { boundServiceToken } from '../profile_bound/profile_manifest';
import { AppLogger } from '../utils/logger';
import { AutomaticNodePick } from './automatic_node_pick';
import { blocksBehind } from './blocks_behind';
import { DaemonNode } from './daemon_node';
import { NodeChoices, type NodeSelectionSource } from './node_choices';
import type { NodeLatencyProbe } from './node_latency_probe';
import { defaultNodeForCoin, movedPresetFor, nodesForCoin } from './node_presets';
import type { NodeReconnector } from './node_reconnector';
import { rankNodes } from './rank_nodes';
import { watchForMobileData } from './watch_for_mobile_data';

/**
 * - "reconnected": the open wallet is at the node.
 * - "recorded": it goes there later, or with its next opening. Or the user has chosen something else meanwhile.
 * - "failed": nothing has changed.
 */
export type NodeSelectionOutcome = 'reconnected' | 'recorded' | 'failed';

const failoverDeadlineMs = 3_000;
const reachabilityDeadlineMs = 2_000;
/** The node itself is one of them. */
const enoughToCompare = 4;

interface NodeSelectionServices {
  readonly preferences: AppPreferences;
  readonly reconnector: NodeReconnector;
  readonly probe: NodeLatencyProbe;
  readonly networkInfo: NetworkInfo;
}

/** Decides which node the wallets of each coin use: the fastest preset, or the one that the user chose. */
export class NodeSelectionService implements ProfileBound {
  readonly #choices: NodeChoices;
  readonly #probe: NodeLatencyProbe;
  readonly #reconnector: NodeReconnector;
  readonly #automaticPick: AutomaticNodePick;

  constructor(services: NodeSelectionServices) {
    this.#choices = new NodeChoices(services.preferences);
    this.#probe = services.probe;
    this.#reconnector = services.reconnector;
    this.#automaticPick = new AutomaticNodePick(this.#choices, services);
    watchForMobileData(services.networkInfo, () => this.#pickForMobileData());
  }

  async resetForProfile(): Promise<void> {
    this.#choices.load();
  }

  activeNode(coin: CoinType): DaemonNode {
    return this.#choices.activeNode(coin);
  }

  /** Of any coin. */
  get activeNodeChanges(): Stream<DaemonNode> {
    return this.#choices.activeNodeChanges;
  }

  /** The presets, then the nodes that the user added. */
  allNodes(coin: CoinType): readonly DaemonNode[] {
    return this.#choices.allNodes(coin);
  }

  customNodes(coin: CoinType): readonly DaemonNode[] {
    return this.#choices.customNodes(coin);
  }

  selectionSource(coin: CoinType): NodeSelectionSource {
    return this.#choices.source(coin);
  }

  /** Resolves when the automatic picks that run now have ended. Null when none runs. */
  get pendingAutoPick(): Promise<void> | null {
    return this.#automaticPick.pending;
  }

  /** For how long they have been running. */
  get pendingAutoPickMs(): number {
    return this.#automaticPick.pendingMs;
  }

  async autoPickFastest(): Promise<void> {
    await Promise.all(CoinType.values.map((coin) => this.#automaticPick.run(coin, { allowRetry: true })));
  }

  /** Does nothing for a coin whose node the user has chosen, or is just choosing. Never rejects. */
  async pickAgain(coin: CoinType): Promise<void> {
    try {
      await this.#automaticPick.run(coin, { allowRetry: false });
    } catch (error) {
      AppLogger.w(`Node auto-pick (${coin.name}) failed: ${error}`);
    }
  }

  async selectAutomaticMode(coin: CoinType): Promise<void> {
    this.#choices.beingChosen.delete(coin);
    await this.#choices.setSource(coin, 'auto');
    await this.#automaticPick.run(coin, { allowRetry: false });
  }

  /** The user's own choice. Of several at the same time the last one counts, however slow the wallet is. */
  async selectNode(node: DaemonNode): Promise<NodeSelectionOutcome> {
    const { coin, address } = node;
    const { beingChosen } = this.#choices;
    const choice = Symbol(address);
    const isOvertaken = () => beingChosen.get(coin) !== choice;
    beingChosen.set(coin, choice);
    try {
      const isReconnected = await this.#reconnector.reconnect(node, { userInitiated: true });
      if (isOvertaken()) {
        AppLogger.i(`Node selection of ${address} dropped: the user chose something else meanwhile`);
        return 'recorded';
      }
      await this.#choices.select(node, 'manual');
      return isReconnected ? 'reconnected' : 'recorded';
    } catch (error) {
      if (isOvertaken()) {
        AppLogger.w(`Node selection of ${address} failed after the user had chosen something else: ${error}`);
        return 'recorded';
      }
      AppLogger.e(`Node selection failed for ${address}; keeping ${this.activeNode(coin).address}`, error);
      return 'failed';
    } finally {
      if (!isOvertaken()) {
        beingChosen.delete(coin);
      }
    }
  }

  /** Adds the node and leaves the choice as it is. Null: the text is no address. A preset is not added again. */
  async addCustomNode(
    coin: CoinType,
    text: string,
    options?: { readonly label?: string },
  ): Promise<DaemonNode | null> {
    const node = DaemonNode.custom(coin, text, options);
    if (!node) {
      return null;
    }
    const preset =
      nodesForCoin(coin).find(({ address }) => address === node.address) ??
      movedPresetFor(coin, node.address);
    if (preset) {
      return preset;
    }
    await this.#choices.addCustomNode(node);
    return node;
  }

  /** Without a node in use the coin returns to automatic mode, unless the user is just choosing another. */
  async removeCustomNode(coin: CoinType, node: DaemonNode): Promise<void> {
    if (await this.#choices.removeCustomNode(coin, node)) {
      void this.pickAgain(coin);
    }
  }

  /** The preset after the active node, and the first one after the last. */
  nextNode(coin: CoinType): DaemonNode {
    const presets = nodesForCoin(coin);
    const active = presets.findIndex(({ address }) => address === this.activeNode(coin).address);
    return presets[active + 1] ?? defaultNodeForCoin(coin);
  }

  /** Among the presets whose addresses were not tried. */
  async fastestReachableNode(coin: CoinType, tried: ReadonlySet<string>): Promise<DaemonNode | null> {
    const untried = nodesForCoin(coin).filter(({ address }) => !tried.has(address));
    const [best] = rankNodes(await this.#probe.probeAll(untried, { deadline: failoverDeadlineMs }));
    return best?.node ?? null;
  }

  /** What is known of the node at this "host:port". */
  nodeAt(coin: CoinType, address: string): DaemonNode {
    return (
      this.allNodes(coin).find((known) => known.address === address) ??
      new DaemonNode({ coin, label: address, address, scheme: 'http', countryCode: null, region: null })
    );
  }

  /** Whether anything answers there, fit for use or not. */
  async isNodeReachable(coin: CoinType, address: string): Promise<boolean> {
    const { latency } = await this.#probe.probe(this.nodeAt(coin, address), {
      deadline: reachabilityDeadlineMs,
    });
    return latency !== null;
  }

  /** The node that the user chose, when it is fit for use. Null in automatic mode. */
  async healthyChosenNode(coin: CoinType): Promise<DaemonNode | null> {
    if (this.selectionSource(coin) === 'auto') {
      return null;
    }
    const node = this.activeNode(coin);
    const { healthy } = await this.#probe.probe(node, { deadline: failoverDeadlineMs });
    return healthy ? node : null;
  }

  /** How many blocks the node lacks that the presets have. Null: it didn't tell its height. */
  async blocksBehind(node: DaemonNode): Promise<number | null> {
    const { address, coin } = node;
    const others = nodesForCoin(coin).filter((preset) => preset.address !== address);
    const results = await this.#probe.probeAll([node, ...others], {
      deadline: failoverDeadlineMs,
      settleAfterHealthy: enoughToCompare,
      settleRequiresAddresses: new Set([address]),
    });
    const own = results.find((result) => result.node.address === address);
    return own?.healthy ? blocksBehind(own, results) : null;
  }

  /** For a wallet that had to leave its node. */
  recordAutoSelection(node: DaemonNode): Promise<void> {
    return this.#choices.select(node, 'auto');
  }

  async #pickForMobileData(): Promise<void> {
    await this.pendingAutoPick;
    AppLogger.i('Node auto-pick: on mobile data now, measuring the nodes again.');
    await this.autoPickFastest();
  }
}

export const nodeSelectionServiceToken = boundServiceToken<NodeSelectionService>('NodeSelectionService');
