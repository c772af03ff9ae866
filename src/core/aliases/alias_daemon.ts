import { normalizeAlias } from '../address/alias_format';
import { CoinType } from '../coins/coin_type';
import { RpcException, ServerException } from '../error/exceptions';
import type { JsonRpcClient } from '../network/json_rpc/json_rpc_client';
import type { NodeSelectionService } from '../nodes/node_selection_service';
import { isJsonObject, type JsonObject } from '../utils/json_object';
import { textOrEmpty } from '../wallet/engine/engine_value';

export interface AddressAliases {
  /** The daemon's own word for how it went; empty when it says nothing. */
  readonly status: string;
  readonly aliases: readonly string[];
}

/** What the daemon of the active node knows of aliases. Each call goes to the node that is active then. */
export class AliasDaemon {
  readonly #nodes: Pick<NodeSelectionService, 'activeNode'>;
  readonly #clients: (baseUrl: string) => JsonRpcClient;

  constructor(nodes: Pick<NodeSelectionService, 'activeNode'>, clients: (baseUrl: string) => JsonRpcClient) {
    this.#nodes = nodes;
    this.#clients = clients;
  }

  /** Null when the alias belongs to nobody. A busy daemon can't tell, which is an error. */
  async addressOf(alias: string): Promise<string | null> {
    const { alias_details: details, status = 'OK' } = await this.#client
      .call('get_alias_details', { alias })
      .catch(refusalOf);
    const address = isJsonObject(details) ? textOrEmpty(details.address) : '';
    if (address === '' && status !== 'OK' && status !== 'NOT_FOUND') {
      throw new ServerException(`get_alias_details answered "${status}"`);
    }
    return address || null;
  }

  async aliasesOf(address: string): Promise<AddressAliases> {
    const reply = await this.#client.callRaw('get_alias_by_address', address);
    return { status: textOrEmpty(reply.status), aliases: aliasesFrom(reply) };
  }

  /** The price in atomic units. */
  async rewardFor(alias: string): Promise<bigint> {
    const { reward } = await this.#client.call('get_alias_reward', { alias });
    const text = String(reward).trim();
    if (!/^\d+$/.test(text)) {
      throw new ServerException('get_alias_reward did not return a reward');
    }
    return BigInt(text);
  }

  get #client(): JsonRpcClient {
    return this.#clients(this.#nodes.activeNode(CoinType.zano).url);
  }
}

/** Daemons also refuse names that can't be anybody's. */
function refusalOf(error: unknown): JsonObject {
  if (error instanceof RpcException && !/busy/i.test(error.message)) {
    return { status: 'NOT_FOUND' };
  }
  throw error;
}

function aliasesFrom({ alias_info_list: list, alias_info: single }: JsonObject): string[] {
  const entries: readonly unknown[] = Array.isArray(list) ? list : [single];
  return entries
    .map((entry) => (isJsonObject(entry) ? normalizeAlias(textOrEmpty(entry.alias)) : ''))
    .filter((alias) => alias !== '');
}
