import { createWalletFull, MoneroNetworkType, type MoneroWalletFull } from 'monero-ts';
import { lookahead } from '../address_range';
import type { DaemonPost } from '../daemon_post';
import type { KnownWallet } from '../known_wallet';
import { LibraryRequests } from '../library_requests';
import { OwnOutputs } from '../own_outputs';
import { ScannedWallet } from '../scanned_wallet';
import type { WalletFiles } from '../wallet_files';
import { MadeWallet } from './made_transaction';

export const seed =
  'business nimbly eels adapt ritual donuts owed july venomous sipped daytime tepid rodent insult rims gourmet lumber pool yahoo tiger evicted vortex below bypass pool';

async function restore(subaddressLookahead: number): Promise<MoneroWalletFull> {
  const wallet = await createWalletFull({
    ...{ networkType: MoneroNetworkType.MAINNET, proxyToWorker: false, accountLookahead: 1 },
    ...{ subaddressLookahead, password: '', seed, restoreHeight: 0 },
  });
  await wallet.setDaemonConnection('http://node.example:18081');
  return wallet;
}

interface Chain {
  readonly post: DaemonPost;
}

/** For those who pay it. */
export async function payee(addresses: number): Promise<MadeWallet> {
  const wallet = await restore(1);
  const viewKey = await wallet.getPrivateViewKey();
  const mainKey = await wallet.getPublicSpendKey();
  const own = new OwnOutputs(Buffer.from(viewKey, 'hex'));
  return new MadeWallet(viewKey, own.spendKeys(mainKey, 0, addresses));
}

/** All that the library finds by itself, when it looks out for so many addresses from the start. */
export async function scanSlowly(chain: Chain, addresses = lookahead): Promise<MoneroWalletFull> {
  const requests = new LibraryRequests((path, body) => chain.post(path, body));
  const wallet = await restore(addresses);
  await requests.showingWaiting(() => wallet.sync());
  return wallet;
}

/** All that matters to its owner. */
export async function describeWallet(wallet: MoneroWalletFull): Promise<object> {
  const coins = (await wallet.getOutputs()).map((coin) => [
    ...[coin.getKeyImage().getHex(), coin.getAmount(), coin.getSubaddressIndex()],
    ...[coin.getIsSpent(), coin.getTx().getHash(), coin.getTx().getHeight()],
  ]);
  const transfers = (await wallet.getTransfers({ txQuery: { isConfirmed: true } })).map((each) =>
    [each.getTx().getHeight(), each.getTx().getHash(), each.getIsIncoming(), each.getAmount()].join(' '),
  );
  return { balance: await wallet.getBalance(), coins, transfers: transfers.sort() };
}

export interface RunningScan {
  readonly wallet: MoneroWalletFull;
  readonly scanned: ScannedWallet;
  readonly known: Partial<KnownWallet>;
  /** All that were told. */
  readonly heights: readonly number[];
  /** What the log would say. */
  readonly troubles: readonly string[];
}

/** Scans as the app does. One wallet at a time. */
export async function startScan(chain: Chain): Promise<RunningScan> {
  const post: DaemonPost = (path, body) => chain.post(path, body);
  const requests = new LibraryRequests(post);
  const wallet = await restore(lookahead);
  const known: Partial<KnownWallet> = {};
  const files = { save: async () => {} } as unknown as WalletFiles;
  const heights: number[] = [];
  const troubles: string[] = [];
  const publish = (news: Partial<KnownWallet>) => {
    Object.assign(known, news);
    heights.push(...(news.height === undefined ? [] : [news.height]));
  };
  const scanned = new ScannedWallet(
    {
      wallet,
      isRestored: true,
      files,
      requests,
      publish,
      post,
      onTrouble: (trouble) => void troubles.push(trouble),
    },
    0,
  );
  scanned.startRefresh();
  return { wallet, scanned, known, heights, troubles };
}
