/*
 * Backs up the nodes a user has added, one record per node, keyed by coin name and address. The
 * records are built from the selection service on each read, for no copy is kept here. An arriving
 * record is turned back into a node by nodeOf, which the refusal, the ownership check and the
 * write share, and idOf gives the key by which a deletion finds its node.
 */
import { CoinType } from '../../coins/coin_type';
import { DaemonNode } from '../../nodes/daemon_node';
import { isKnownNode } from '../../nodes/node_presets';
import type { NodeSelectionService } from '../../nodes/node_selection_service';
import type { JsonObject } from '../../utils/json_object';
import type { BackupRecord } from '../format/records/backup_record';
import type { LiveRecord, RecordData } from '../format/records/record_set';
import { customNodesSection } from '../format/sections/app_setting_sections';
import { coinNotSupported, isCoinOfBuild1 } from './coins_of_records';
import { InstantStoreCollector } from './instant_store_collector';

/** The nodes that the user added. Which one is in use stays each device's own choice. */
export class CustomNodesCollector extends InstantStoreCollector {
  readonly codec = customNodesSection;
  readonly #nodes: Pick<NodeSelectionService, 'addCustomNode' | 'customNodes' | 'removeCustomNode'>;

  constructor(nodes: Pick<NodeSelectionService, 'addCustomNode' | 'customNodes' | 'removeCustomNode'>) {
    super();
    this.#nodes = nodes;
  }

  override keptByWriterBuild1({ data }: LiveRecord): boolean {
    return isCoinOfBuild1(data.coin);
  }

  protected held(): RecordData {
    return new Map(
      this.#all.map((node) => {
        const { address, coin, label, scheme } = node;
        return [idOf(node), { coin: coin.name, label, address, scheme }];
      }),
    );
  }

  protected override refusal({ data, id }: LiveRecord): string | null {
    if (!CoinType.byName(String(data.coin))) {
      return coinNotSupported;
    }
    const node = nodeOf(data);
    // The id is worked out again from the parsed node, so a record filed under another key is
    // refused: own.test:1 for tron must stand under tron|own.test:1.
    if (!node || idOf(node) !== id) {
      return 'invalid node address';
    }
    return isKnownNode(node) ? 'node known to this build' : null;
  }

  /** One that the app has itself by now is no longer among the user's own, who hasn't deleted it. */
  protected override isOurs({ data }: BackupRecord): boolean {
    const node = data && nodeOf(data);
    // A deletion has no data and an unreadable address gives no node; both still count as the
    // user's.
    return !node || !isKnownNode(node);
  }

  protected override isSettled(_: LiveRecord, held: JsonObject | null): boolean {
    // An id that is here already counts as done, so another label or scheme for the same address
    // changes nothing.
    return held !== null;
  }

  protected async write({ data }: LiveRecord): Promise<void> {
    const node = nodeOf(data);
    if (node) {
      await this.#nodes.addCustomNode(node.coin, node.url, { label: node.label });
    }
  }

  protected async delete(recordId: string): Promise<void> {
    const node = this.#all.find((node) => idOf(node) === recordId);
    if (node) {
      await this.#nodes.removeCustomNode(node.coin, node);
    }
  }

  get #all(): readonly DaemonNode[] {
    return CoinType.values.flatMap((coin) => this.#nodes.customNodes(coin));
  }
}

function idOf({ address, coin }: DaemonNode): string {
  // The scheme is left out, so http and https at one address share a record.
  return `${coin.name}|${address}`;
}

function nodeOf({ address, coin, label, scheme }: JsonObject): DaemonNode | null {
  const coinType = CoinType.byName(String(coin));
  return coinType && DaemonNode.custom(coinType, `${scheme}://${address}`, { label: String(label) });
}
