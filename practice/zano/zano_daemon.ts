import { verifiedAssets } from '#/core/assets/verified_assets';
import { isJsonObject } from '#/core/utils/json_object';
import { describeAsset } from '../../host/engines/zano/practice_assets';
import type { RpcMethods } from '../servers/json_rpc';
import { JsonRpcServer } from '../servers/json_rpc_server';
import type { ChainNode } from '../servers/local_server';

/** On the wrong chain it is one that has never heard of the last hard fork. */
export class ZanoDaemon extends JsonRpcServer implements ChainNode {
  height = 3_000_000;
  isOnWrongChain = false;
  /** Each registered alias with its owner's address. */
  aliases: ReadonlyMap<string, string> = new Map();
  /** Anybody can make one, and choose its names. */
  assets = verifiedAssets.flatMap(({ chain, id }) => (chain === 'zano' ? [describeAsset(id)] : []));
  protected override readonly path = '/json_rpc';

  readonly methods: RpcMethods = {
    getinfo: () => ({
      status: 'OK',
      height: this.height,
      version: this.isOnWrongChain ? '2.1.0.400[4d5e6f7]' : '2.2.3.608[1a2b3c4]',
      is_hardfok_active: Array.from({ length: this.isOnWrongChain ? 7 : 8 }, () => true),
    }),
    get_alias_details: (params) => {
      const alias = isJsonObject(params) ? String(params.alias) : '';
      const address = this.aliases.get(alias) ?? '';
      const details = { address, comment: '', tracking_key: '' };
      return { status: address === '' ? 'NOT_FOUND' : 'OK', alias_details: details };
    },
    get_alias_by_address: (address) => {
      const owned = [...this.aliases].filter(([, owner]) => owner === address);
      return owned.length === 0
        ? { status: 'NOT_FOUND' }
        : { status: 'OK', alias_info_list: owned.map(([alias]) => ({ alias, address })) };
    },
    // Wallets of the practice engine pay the network's fee only.
    get_alias_reward: () => ({ status: 'OK', reward: 0 }),
    get_asset_info: (params) => {
      const asked = isJsonObject(params) ? params.asset_id : null;
      const asset = this.assets.find(({ asset_id }) => asset_id === asked);
      return asset ? { status: 'OK', asset_descriptor: asset } : { status: 'NOT_FOUND' };
    },
  };
  /** The Zano project's list of known assets has a server of its own. Here it is the same one. */
  protected override async answer(url: URL, body: string): Promise<unknown> {
    return url.pathname === '/assets_whitelist.json' ? { assets: this.assets } : super.answer(url, body);
  }
}
