/*
 * Answers the requests by which pages read wallet and chain data. A table leads from the name of
 * the method to a function and to the sentence for its failure; each function gets the request and
 * a scene with the wallet, the gateway and the permissions. Wallet data is put together according
 * to what was granted to the origin for the address, while the other reads pass on one answer with
 * little change.
 */
import type { CompanionPermissionStore } from '#/core/dapps/dapp_permission_store';
import type { JsonObject } from '#/core/utils/json_object';
import { AppLogger } from '#/core/utils/logger';
import { firstMember, textOrEmpty } from '#/core/wallet/engine/engine_value';
import type { ZanoCompanionOps } from '#/core/wallet/wallet_capabilities';
import type { CompanionDaemonGateway } from './companion_daemon_gateway';
import { CompanionRefusal } from './companion_refusal';
import {
  companionAssets,
  companionBalanceRows,
  companionDecimalsByAsset,
  companionTransactions,
  companionZanoBalance,
  zanoRowOf,
} from './companion_wallet_data';
import { rpcEnvelope } from './rpc_envelope';

const firstPage = { count: 20, offset: 0 };

/**
 * All that a read works with. `origin` and `address` together select the grants, so they must
 * belong to the same request and wallet.
 */
export interface ReadingScene {
  readonly origin: string;
  readonly address: string;
  readonly wallet: ZanoCompanionOps;
  readonly gateway: CompanionDaemonGateway;
  readonly permissions: CompanionPermissionStore;
}

interface CompanionRead {
  readonly read: (request: JsonObject, scene: ReadingScene) => Promise<unknown>;
  /** What the page reads when it fails. */
  readonly failure: string;
}

/**
 * Exported below as a Map: there a name such as `constructor` finds nothing, while in this plain
 * object it would find an inherited member.
 */
const reads: Readonly<Record<string, CompanionRead>> = {
  GET_WALLET_DATA: { read: readWalletData, failure: 'Failed to get wallet data' },
  GET_WALLET_BALANCE: {
    async read(_, { wallet }) {
      const balances = companionBalanceRows(await wallet.getWalletInfoRaw());
      // A wallet without a ZANO row reads as zero, both in total and unlocked.
      const zano = zanoRowOf(balances) ?? {};
      return rpcEnvelope({
        balance: zano.total ?? 0,
        unlocked_balance: firstMember(zano, 'unlocked', 'unlocked_balance') ?? 0,
        balances,
      });
    },
    failure: 'An error occurred while fetching wallets',
  },
  GET_WHITELIST: {
    read: async (_, { gateway }) => ({ data: await gateway.getWhitelist() }),
    failure: 'An error occurred while getting whitelist',
  },
  GET_ALIAS_DETAILS: {
    read: ({ alias }, { gateway }) => gateway.getAliasDetails(textOrEmpty(alias)),
    failure: 'Internal error',
  },
  GET_IONIC_SWAP_PROPOSAL_INFO: {
    async read({ hex_raw_proposal: proposal }, { wallet }) {
      const params = { hex_raw_proposal: textOrEmpty(proposal) };
      return rpcEnvelope(await wallet.invokeRaw('ionic_swap_get_proposal_info', params));
    },
    failure: 'An error occurred while getting ionic swap proposal info',
  },
};

/** What pages may learn once a person has let them. */
export const companionReads: ReadonlyMap<string, CompanionRead> = new Map(Object.entries(reads));

async function readWalletData(_: JsonObject, scene: ReadingScene): Promise<JsonObject> {
  const { address, gateway, origin, permissions, wallet } = scene;
  // Comes before everything else, because the alias and the grants are both looked up by the
  // address.
  if (address === '') {
    throw new CompanionRefusal('Failed to get wallet data');
  }
  // Needed even when the balance isn't granted: the history takes the decimals of its assets from
  // these rows.
  const rows = companionBalanceRows(await wallet.getWalletInfoRaw());
  const alias = await gateway.getAliasByAddress(address);
  const grants = permissions.grantsFor(origin, address);
  // Spreading `false` adds nothing, so without the grant `balance` and `assets` are absent rather
  // than null or zero.
  const data = {
    address,
    alias,
    ...(grants.includes('balance') && {
      balance: companionZanoBalance(rows),
      assets: companionAssets(rows),
    }),
  };
  if (!grants.includes('history')) {
    return { data };
  }
  // Only the history may fail quietly, and the page then gets the rest without `transactions`. A
  // failure of the wallet info above rejects the whole read.
  try {
    const recent = await wallet.getRecentTxsRaw(firstPage);
    return { data: { ...data, transactions: companionTransactions(recent, companionDecimalsByAsset(rows)) } };
  } catch (error) {
    AppLogger.w(`Companion GET_WALLET_DATA: history fetch failed, omitting transactions: ${error}`);
    return { data };
  }
}
