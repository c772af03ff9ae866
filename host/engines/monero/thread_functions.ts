import { createWalletFull, MoneroNetworkType, type MoneroWalletFull, openWalletFull } from 'monero-ts';
import { lookahead } from './address_range';
import type { BuiltPayment, BuiltTransaction } from './build_payment';
import type { DaemonPost } from './daemon_post';
import type { KnownWallet, WalletKeys } from './known_wallet';
import { LibraryRequests } from './library_requests';
import { offsetSeed } from './offset_seed';
import { openError } from './open_error';
import { readWalletData } from './read_wallet_data';
import { ScannedWallet } from './scanned_wallet';
import type { SignedTransaction } from './signed_transaction';
import { WalletFiles } from './wallet_files';

export interface WalletPlace {
  /** The real path. */
  readonly path: string;
  readonly password: string;
}

export interface RecoveryPhrase {
  readonly seed: string;
  readonly seedOffset: string;
  readonly restoreHeight: number;
}

const ofAllWallets = { networkType: MoneroNetworkType.MAINNET, proxyToWorker: false };
/** Only account 0 is used. Looking out for payments to more than that would take a second at every start. */
const watched = { accountLookahead: 1, subaddressLookahead: lookahead };

/** All work with the library on one wallet. It runs in a thread of its own, and its calls overlap. */
export function createThreadFunctions(
  publish: (news: Partial<KnownWallet>) => void,
  onTrouble: (trouble: string) => void,
  post: DaemonPost,
) {
  const requests = new LibraryRequests(post);
  let opened: ScannedWallet | null = null;

  const enter = async (
    wallet: MoneroWalletFull,
    files: WalletFiles,
    isRestored = false,
  ): Promise<WalletKeys> => {
    opened = new ScannedWallet(
      { wallet, isRestored, files, requests, publish, onTrouble, post },
      await wallet.getRestoreHeight(),
    );
    await opened.publishSaved();
    return {
      address: await wallet.getPrimaryAddress(),
      seed: await textOf(wallet.getSeed()),
      watchOnly: await wallet.isViewOnly(),
      secretViewKey: await textOf(wallet.getPrivateViewKey()),
      publicViewKey: await textOf(wallet.getPublicViewKey()),
      secretSpendKey: await textOf(wallet.getPrivateSpendKey()),
      publicSpendKey: await textOf(wallet.getPublicSpendKey()),
    };
  };
  const scanned = () => {
    if (!opened) {
      throw new Error('There is no wallet in this thread.');
    }
    return opened;
  };

  return {
    /** Without a phrase it gets new keys. */
    async create({ path, password }: WalletPlace, phrase: RecoveryPhrase | null): Promise<WalletKeys> {
      const config = { ...ofAllWallets, ...watched, password };
      const wallet = await createWalletFull({ ...config, ...(phrase ?? { language: 'English' }) });
      const files = new WalletFiles(path);
      await files.create(await readWalletData(wallet));
      return enter(wallet, files, phrase !== null);
    },
    async open({ path, password }: WalletPlace): Promise<WalletKeys> {
      const files = new WalletFiles(path);
      const { keys, cache } = await files.read();
      try {
        const data = { keysData: keys, cacheData: cache ?? new Uint8Array() };
        const wallet = await openWalletFull({ ...ofAllWallets, ...data, password });
        return await enter(wallet, files);
      } catch (error) {
        throw new Error(openError(error, files.name));
      }
    },
    connect: (address: string): Promise<void> => scanned().connect(address),
    startRefresh: (): void => scanned().startRefresh(),
    pauseRefresh: (): void => scanned().pauseRefresh(),
    rescan: (): Promise<void> => scanned().rescan(),
    setRefreshFrom: (height: number): Promise<void> => scanned().setRefreshFrom(height),
    store: (): Promise<boolean> => scanned().store(),
    offsetSeed: (seed: string, seedOffset: string): Promise<string> =>
      scanned().between(() => offsetSeed(seed, seedOffset)),
    build: (amount: bigint, address: string): Promise<BuiltPayment> => scanned().build(amount, address),
    keep: (underWay: readonly SignedTransaction[], givenUp: readonly SignedTransaction[]): Promise<void> =>
      scanned().keep(underWay, givenUp),
    noteDoubleSpends: (displaced: readonly SignedTransaction[]): void =>
      scanned().noteDoubleSpends(displaced),
    onSent: (built: readonly BuiltTransaction[]): Promise<void> => scanned().onSent(built),
  };
}

/** The library fails where a wallet has no such thing: one that only watches has no phrase. */
async function textOf(reading: Promise<string>): Promise<string> {
  try {
    return (await reading) ?? '';
  } catch {
    return '';
  }
}

export type ThreadFunctions = ReturnType<typeof createThreadFunctions>;
