/*
 * Answers questions about assets and aliases from caches that run out, and turns to the network
 * only when a cache has nothing fresh. Assets and aliases come from the chosen node by JSON-RPC,
 * the whitelist from a web server. The node is looked up at each call, so a newly chosen one is
 * used at once, but answers remembered from the former one stay until their time is over. ZANO
 * itself is described by a constant and needs no request.
 */
import { VerifiedAssets } from '#/core/assets/verified_assets';
import { CoinType } from '#/core/coins/coin_type';
import { ServerException } from '#/core/error/exceptions';
import { JsonRpcClient } from '#/core/network/json_rpc/json_rpc_client';
import type { NodeSelectionService } from '#/core/nodes/node_selection_service';
import { isJsonObject, type JsonObject } from '#/core/utils/json_object';
import { AppLogger } from '#/core/utils/logger';
import { parseJsonOrNull } from '#/core/utils/parse_json_or_null';
import { TtlCache } from '#/core/utils/ttl_cache';
import { objectsOf, textOrEmpty } from '#/core/wallet/engine/engine_value';
import type { DeviceClock } from '#/platform/clock/device_clock';
import type { HttpClient, HttpClientFactory } from '#/platform/http/http_client';

const aliasTtlMs = 60_000;
const assetTtlMs = 600_000;
/**
 * The whitelist cache holds a single entry, so any fixed key will do.
 */
const whitelistKey = 'assets';

const { zano } = VerifiedAssets;
/**
 * Has the member names of a node's descriptor, because pages get it in place of one and also as an
 * entry of the whitelist.
 */
const zanoDescriptor: JsonObject = {
  asset_id: zano.id,
  ticker: zano.ticker,
  full_name: zano.name,
  decimal_point: zano.decimals,
};

interface GatewayParts {
  readonly nodes: Pick<NodeSelectionService, 'activeNode'>;
  readonly http: HttpClientFactory;
  readonly clock: DeviceClock;
  /** Has the list of known assets. */
  readonly webApiUrl: string;
}

/** What web apps ask about the Zano chain, remembered for a while: some ask again and again. */
export class CompanionDaemonGateway {
  readonly #parts: GatewayParts;
  readonly #webClient: HttpClient;
  readonly #aliasesByAddress: TtlCache<string>;
  readonly #aliasDetails: TtlCache<unknown>;
  /**
   * A null is not kept: an asset that was unknown a moment ago is asked for again, and can be
   * found as soon as the node knows it.
   */
  readonly #assets: TtlCache<JsonObject | null>;
  readonly #whitelist: TtlCache<readonly unknown[]>;

  constructor(parts: GatewayParts) {
    const { clock, http, webApiUrl } = parts;
    this.#parts = parts;
    this.#webClient = http({ baseUrl: webApiUrl, connectTimeout: 10_000, receiveTimeout: 10_000 });
    this.#aliasesByAddress = new TtlCache(clock, aliasTtlMs);
    this.#aliasDetails = new TtlCache(clock, aliasTtlMs);
    this.#assets = new TtlCache(clock, assetTtlMs);
    this.#whitelist = new TtlCache(clock, assetTtlMs);
  }

  /** Null for an asset that the node doesn't know. */
  async getAssetDescriptor(assetId: string): Promise<JsonObject | null> {
    if (assetId === zano.id) {
      return zanoDescriptor;
    }
    return this.#assets.getOrAsk(assetId, async () => {
      const { asset_descriptor: told } = await this.#daemon.call('get_asset_info', { asset_id: assetId });
      return isJsonObject(told) ? told : null;
    });
  }

  /** Empty when there is none, or nobody can say. */
  getAliasByAddress(address: string): Promise<string> {
    // The `catch` stands inside the lookup, so the cache sees a failure as an ordinary empty
    // answer and keeps it for a minute. Outside, each call would go to the failing node again.
    return this.#aliasesByAddress.getOrAsk(address, () =>
      this.#askForAlias(address).catch((error) => {
        AppLogger.w(`Companion alias lookup failed: ${error}`);
        return '';
      }),
    );
  }

  /** An empty text when nobody has the alias. */
  getAliasDetails(alias: string): Promise<unknown> {
    return this.#aliasDetails.getOrAsk(alias, async () => {
      const { alias_details: told, status } = await this.#daemon.call('get_alias_details', { alias });
      // Details count only with the status `OK`; when they are absent in spite of it, the caller
      // gets an empty text rather than undefined.
      return status === 'OK' ? (told ?? '') : '';
    });
  }

  getWhitelist(): Promise<readonly unknown[]> {
    return this.#whitelist.getOrAsk(whitelistKey, () => this.#loadWhitelist());
  }

  async #loadWhitelist(): Promise<readonly unknown[]> {
    const { body } = await this.#webClient.send({ url: '/assets_whitelist.json' });
    const json = parseJsonOrNull(body);
    // Text that isn't JSON, a bare array and an object without `assets` all end in the exception
    // below. For a bare array its message says "got object", as `typeof` does.
    const list = isJsonObject(json) ? json.assets : null;
    if (!Array.isArray(list)) {
      throw new ServerException(
        `Malformed asset whitelist: expected {assets: [...]}, got ${json === null ? 'null' : typeof json}`,
      );
    }
    // Compared by id, since a ticker can be shared. When ZANO is absent it goes last, in a new
    // array.
    const hasZano = objectsOf(list).some(({ asset_id }) => asset_id === zano.id);
    return hasZano ? list : [...list, zanoDescriptor];
  }

  async #askForAlias(address: string): Promise<string> {
    // The address itself is the parameter here, not a member of an object as in the other calls.
    const reply = await this.#daemon.callRaw('get_alias_by_address', address);
    if (reply.status !== 'OK') {
      return '';
    }
    const { alias_info: single, alias_info_list: list } = reply;
    // The first entry of the list wins over the single `alias_info`. With an empty or absent list
    // `first` is undefined, and the single one is used.
    const [first] = Array.isArray(list) ? list : [];
    const info = isJsonObject(first) ? first : single;
    return isJsonObject(info) ? textOrEmpty(info.alias) : '';
  }

  get #daemon(): JsonRpcClient {
    const { http, nodes } = this.#parts;
    return new JsonRpcClient(http, nodes.activeNode(CoinType.zano).url);
  }
}
