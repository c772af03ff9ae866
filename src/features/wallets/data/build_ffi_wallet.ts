import { AppConstants } from '#/config/app_constants';
import { type CoinName, CoinType } from '#/core/coins/coin_type';
import { WalletException } from '#/core/error/exceptions';
import { buildNodeFailover, buildNodeHealthCheck } from '#/core/nodes/node_failover';
import { nodeSelectionServiceToken } from '#/core/nodes/node_selection_service';
import { preferencesToken } from '#/core/profile/profile_preferences';
import type { LifecycleWallet, WalletLocation } from '#/core/wallet/lifecycle_wallet';
import { moneroEnginesToken } from '#/core/wallet/monero/monero_engines';
import { MoneroFfiWallet } from '#/core/wallet/monero/monero_ffi_wallet';
import { engineGateToken } from '#/core/wallet/zano/engine_gate';
import { ZanoFfiWallet } from '#/core/wallet/zano/zano_ffi_wallet';
import { deviceToken } from '#/platform/device';
import { sl } from '#/toolkit/locator';

interface BuildOptions {
  /** The wallet never gets a node, where the chain allows that. Default: false. */
  readonly offline?: boolean;
}

type Builder = (location: WalletLocation, options: BuildOptions) => LifecycleWallet;

/** Null: wallets of this chain come later. */
const builders: Record<CoinName, Builder | null> = {
  zano: (location) =>
    new ZanoFfiWallet(location, {
      ...nodeServices(CoinType.zano),
      gate: sl.get(engineGateToken),
      files: sl.get(deviceToken).files,
      hidesDust: hidesDustOf(CoinType.zano),
    }),
  monero: (location, { offline }) => {
    const { files, clock } = sl.get(deviceToken);
    const engines = sl.get(moneroEnginesToken);
    return new MoneroFfiWallet(location, {
      ...nodeServices(CoinType.monero),
      engines,
      files,
      clock,
      offline,
    });
  },
  bitcoin: null,
  ethereum: null,
  zcash: null,
  tron: null,
  bitcoinCash: null,
  solana: null,
};

/** Makes the wallet object for a file, at the coin's active node. Opens, connects and writes nothing. */
export function buildFfiWallet(location: WalletLocation, options: BuildOptions = {}): LifecycleWallet {
  const build = builders[location.coin.name];
  if (!build) {
    throw new WalletException(comesLater(location.coin));
  }
  return build(location, options);
}

/** What to tell who chooses a chain whose wallets can't be built yet. Null for the others. */
export function comingLater(coin: CoinType): string | null {
  return builders[coin.name] ? null : comesLater(coin);
}

function comesLater({ displayName }: CoinType): string {
  return `${displayName} wallets come in a later version.`;
}

function nodeServices(coin: CoinType) {
  const nodes = sl.get(nodeSelectionServiceToken);
  return {
    nodeUrl: nodes.activeNode(coin).url,
    nodeFailover: buildNodeFailover(nodes, coin),
    nodeHealthCheck: buildNodeHealthCheck(nodes, coin),
  };
}

/** Reads the setting each time, so that a change reaches the open wallet. */
function hidesDustOf(coin: CoinType): () => boolean {
  return () => sl.get(preferencesToken).getBool(AppConstants.prefHideDustFor(coin)) ?? true;
}
