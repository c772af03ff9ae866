import { equals } from '#/toolkit/equality';
import { BroadcastStream } from '#/toolkit/stream';
import { CoinType } from '../coins/coin_type';
import type { AppPreferences, StoredKey } from '../preferences/stored_keys';
import { DaemonNode } from './daemon_node';
import {
  defaultNodeForCoin,
  isKnownNode,
  isRetiredNodeAddress,
  movedPresetFor,
  nodesForCoin,
} from './node_presets';

/** Who chose the node that a coin uses. */
export type NodeSelectionSource = 'auto' | 'manual';

/** Earlier versions kept the choices for Zano, then the only coin, under these. They are read, never written. */
const earlierSelectedKey = 'selected_node';
const earlierCustomNodesKey = 'custom_nodes';

const selectedKey = (coin: CoinType): StoredKey => `selected_node_${coin.name}`;
const sourceKey = (coin: CoinType): StoredKey => `selected_node_source_${coin.name}`;
const customNodesKey = (coin: CoinType): StoredKey => `custom_nodes_${coin.name}`;

/**
 * Which node each coin uses, and the nodes that the user added. What belongs together is written without a wait in
 * between, so nobody reads half of a choice.
 */
export class NodeChoices {
  readonly activeNodeChanges = new BroadcastStream<DaemonNode>();
  /** Coins whose node the user is choosing right now, with a mark of the latest choice. */
  readonly beingChosen = new Map<CoinType, symbol>();
  readonly #preferences: AppPreferences;
  readonly #active = new Map<CoinType, DaemonNode>();
  readonly #customNodes = new Map<CoinType, readonly DaemonNode[]>();
  /** How often another profile's choices took the place of those before. */
  #loads = 0;

  constructor(preferences: AppPreferences) {
    this.#preferences = preferences;
    this.load();
  }

  /** Reads those of the loaded profile. What is still being chosen in another one is dropped. */
  load(): void {
    this.#loads += 1;
    this.beingChosen.clear();
    for (const coin of CoinType.values) {
      this.#customNodes.set(coin, this.#readCustomNodes(coin));
      this.#setActive(this.#readSelectedNode(coin) ?? defaultNodeForCoin(coin));
    }
  }

  activeNode(coin: CoinType): DaemonNode {
    return this.#active.get(coin) ?? defaultNodeForCoin(coin);
  }

  customNodes(coin: CoinType): readonly DaemonNode[] {
    return this.#customNodes.get(coin) ?? [];
  }

  allNodes(coin: CoinType): readonly DaemonNode[] {
    return [...nodesForCoin(coin), ...this.customNodes(coin)];
  }

  /** False until a choice was stored, so that the first automatic one is, whatever it is. */
  hasSelection(coin: CoinType): boolean {
    const address = this.#selectedAddress(coin);
    return address !== null && !isRetiredNodeAddress(address);
  }

  source(coin: CoinType): NodeSelectionSource {
    const address = this.#selectedAddress(coin);
    if (address !== null && isRetiredNodeAddress(address)) {
      return 'auto';
    }
    const stored = this.#preferences.getString(sourceKey(coin));
    if (stored === 'manual' || stored === 'auto') {
      return stored;
    }
    return address !== null && !this.activeNode(coin).isPreset ? 'manual' : 'auto';
  }

  /** Whether the automatic choice has to keep away. */
  isUsers(coin: CoinType): boolean {
    return this.beingChosen.has(coin) || this.source(coin) === 'manual';
  }

  setSource(coin: CoinType, source: NodeSelectionSource): Promise<void> {
    return this.#preferences.setString(sourceKey(coin), source);
  }

  /** Stores the node as the coin's choice and makes it active. */
  async select(node: DaemonNode, source: NodeSelectionSource): Promise<void> {
    const { coin, address } = node;
    const write = () => [
      node.isPreset ? null : this.addCustomNode(node),
      this.#preferences.setString(selectedKey(coin), address),
      this.setSource(coin, source),
    ];
    await this.#orPutBack(coin, write, node);
  }

  /** A node of the same address gives way: the user may have corrected its scheme. */
  async addCustomNode(node: DaemonNode): Promise<void> {
    const nodes = this.customNodes(node.coin);
    const index = nodes.findIndex(({ address }) => address === node.address);
    const added = index < 0 ? [...nodes, node] : nodes.with(index, node);
    await this.#orPutBack(node.coin, () => [this.#setCustomNodes(node.coin, added)]);
  }

  /** True when the node was in use: the default one has taken its place, and the choice is automatic again. */
  async removeCustomNode(coin: CoinType, { address }: DaemonNode): Promise<boolean> {
    const nodes = this.customNodes(coin);
    const kept = nodes.filter((node) => node.address !== address);
    if (kept.length === nodes.length) {
      return false;
    }
    // Not by the active node: a choice that is being written takes its place only afterwards.
    const isInUse = this.#selectedAddress(coin) === address;
    const write = () => {
      const writes = [this.#setCustomNodes(coin, kept)];
      if (isInUse) {
        writes.push(this.#preferences.remove(selectedKey(coin)), this.setSource(coin, 'auto'));
        if (coin === CoinType.zano && this.#preferences.getString(earlierSelectedKey) === address) {
          writes.push(this.#preferences.remove(earlierSelectedKey));
        }
      }
      return writes;
    };
    await this.#orPutBack(coin, write, isInUse ? defaultNodeForCoin(coin) : null);
    return isInUse;
  }

  /**
   * Changes all of it or nothing: preferences go on showing what the disk refused. Afterwards `next` is active, unless
   * another profile was loaded meanwhile.
   */
  async #orPutBack(
    coin: CoinType,
    change: () => readonly (Promise<void> | null)[],
    next: DaemonNode | null = null,
  ): Promise<void> {
    const loads = this.#loads;
    const customNodes = this.customNodes(coin);
    const keys: readonly StoredKey[] = [selectedKey(coin), sourceKey(coin), earlierSelectedKey];
    const before = keys.map((key) => [key, this.#preferences.getString(key)] as const);
    try {
      await Promise.all(change());
    } catch (error) {
      if (loads !== this.#loads) {
        throw error;
      }
      const writes = before.map(([key, value]) =>
        value === null ? this.#preferences.remove(key) : this.#preferences.setString(key, value),
      );
      for (const write of [...writes, this.#setCustomNodes(coin, customNodes)]) {
        // The first refusal is the one that is told.
        write.catch(() => {});
      }
      throw error;
    }
    if (next && loads === this.#loads) {
      this.#setActive(next);
    }
  }

  #setActive(node: DaemonNode): void {
    if (!equals(node, this.#active.get(node.coin))) {
      this.#active.set(node.coin, node);
      this.activeNodeChanges.emit(node);
    }
  }

  #setCustomNodes(coin: CoinType, nodes: readonly DaemonNode[]): Promise<void> {
    this.#customNodes.set(coin, nodes);
    return this.#preferences.setStringList(
      customNodesKey(coin),
      nodes.map(({ label, url }) => `${label.replaceAll('\t', ' ')}\t${url}`),
    );
  }

  #selectedAddress(coin: CoinType): string | null {
    const earlier = coin === CoinType.zano ? this.#preferences.getString(earlierSelectedKey) : null;
    return this.#preferences.getString(selectedKey(coin)) ?? earlier;
  }

  #readSelectedNode(coin: CoinType): DaemonNode | null {
    const selected = this.#selectedAddress(coin);
    if (selected === null || isRetiredNodeAddress(selected)) {
      return null;
    }
    return (
      movedPresetFor(coin, selected) ??
      this.allNodes(coin).find(({ address }) => address === selected) ??
      DaemonNode.custom(coin, selected)
    );
  }

  #readCustomNodes(coin: CoinType): readonly DaemonNode[] {
    const earlier = coin === CoinType.zano ? this.#preferences.getStringList(earlierCustomNodesKey) : null;
    const entries = this.#preferences.getStringList(customNodesKey(coin)) ?? earlier ?? [];
    return entries.flatMap((entry) => readEntry(coin, entry) ?? []).filter((node) => !isKnownNode(node));
  }
}

/** A label and an address with a tab in between, or an address alone. */
function readEntry(coin: CoinType, entry: string): DaemonNode | null {
  const [label = '', address, ...rest] = entry.split('\t');
  return address === undefined || rest.length > 0
    ? DaemonNode.custom(coin, entry)
    : DaemonNode.custom(coin, address, { label });
}
