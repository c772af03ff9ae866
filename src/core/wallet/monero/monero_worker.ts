/*
 * Offers the Monero wallet's operations as promises over the calls of its engine. A wallet is
 * first entered by generate, restore or open, each of which passes a wallet handle to the
 * EngineWallet. Later operations borrow the api and that handle through use(), and are turned away
 * before an entry and after a close. The longer procedures, such as binding a daemon or sending a
 * payment, are left to helper functions that get the engine or the handle from here.
 */
import type { MoneroTxRow, MoneroTxStates } from '#/platform/engines/monero_calls';
import type { FileSystem } from '#/platform/files/file_system';
import { WalletException } from '../../error/exceptions';
import { AppLogger } from '../../utils/logger';
import { storeQuietly } from '../engine/store_quietly';
import type { WalletLocation } from '../lifecycle_wallet';
import { WalletKeyMaterial } from '../wallet_key_material';
import { bindDaemon } from './bind_daemon';
import { buildTransaction, type MoneroPending, type MoneroTransferRequest } from './build_transaction';
import { EngineWallet } from './engine_wallet';
import type { MoneroApi } from './monero_api';
import type { MoneroEngines } from './monero_engines';
import { openRepairingCache } from './open_repairing_cache';
import { pinScanStart } from './pin_scan_start';
import { sendPayment } from './send_payment';
import { walletError } from './wallet_error';
import { walletInTime } from './wallet_in_time';

export type MoneroWalletFile = Pick<WalletLocation, 'path' | 'password'>;

export interface MoneroRestoreRequest extends MoneroWalletFile {
  readonly seed: string;
  /** The phrase's own passphrase; empty when it has none. */
  readonly seedOffset: string;
  readonly restoreHeight: number;
  /** Null: the wallet stays offline. */
  readonly nodeUrl: string | null;
}

export interface MoneroDaemonSample {
  /** 1 when connected. */
  readonly connected: number;
  /** 0 when unknown. */
  readonly height: number;
}

export interface MoneroSyncSnapshot {
  readonly walletHeight: number;
  readonly refreshFromHeight: number;
  readonly isSynchronized: boolean;
  /** The engine reports no fault of the wallet. */
  readonly isOk: boolean;
  readonly error: string;
}

/**
 * Both are in atomic units. The total includes coins that are still locked; unlocked is what can
 * be spent now.
 */
export interface MoneroBalances {
  readonly total: bigint;
  readonly unlocked: bigint;
}

/** What the Monero wallet asks of its engine. */
export class MoneroWorker {
  readonly #files: FileSystem;
  readonly #engine: EngineWallet;

  constructor(engines: MoneroEngines, files: FileSystem) {
    this.#files = files;
    this.#engine = new EngineWallet(engines);
  }

  get isOpen(): boolean {
    return this.#engine.isOpen;
  }

  /** Gives the new wallet's seed phrase. */
  async generate({ path, password }: MoneroWalletFile, scanStart: number): Promise<string> {
    // walletInTime limits the wait for the creating call, and soundWallet then checks the handle
    // before the entry counts as done.
    await this.#engine.enter('generate', path, (api) =>
      soundWallet(api, 'generate', walletInTime(api.call('createWallet', path, password), 'create')),
    );
    return this.#engine.use('generate', async (api, wallet) => {
      // An empty phrase throws here, so the caller isn't given a new wallet that it couldn't write
      // down.
      const seed = textOf(await api.call('seed', wallet, ''), 'generate');
      await api.call('setRefreshFromBlockHeight', wallet, scanStart);
      return seed;
    });
  }

  async restore({ path, password, nodeUrl, ...keys }: MoneroRestoreRequest): Promise<void> {
    await this.#engine.enter('restore', path, (api) => {
      const { seed, restoreHeight, seedOffset } = keys;
      const call = api.call('recoveryWallet', path, password, seed, restoreHeight, seedOffset);
      return soundWallet(api, 'restore', walletInTime(call, 'restore'));
    });
    // The wallet has been entered by now, so a failure to bind rejects the restore but comes after
    // the wallet was made.
    if (nodeUrl !== null) {
      await bindDaemon(this.#engine, 'restore', nodeUrl);
    }
  }

  /**
   * Needs the files as well, because a damaged cache is moved aside and the wallet is then opened
   * a second time from its keys.
   */
  open(file: MoneroWalletFile): Promise<void> {
    return this.#engine.enter('open', file.path, (api) => openRepairingCache(api, this.#files, file));
  }

  /**
   * Operations asked for after this reject with a WalletClosedException, while those under way are
   * waited for before the last store. The wait has a limit, so the promise may settle while the
   * engine still writes.
   */
  close(): Promise<void> {
    return this.#engine.close();
  }

  store(): Promise<void> {
    return this.#engine.use('store', async (api, wallet) => {
      // The engine shows a failed store by giving false, so the reason has to be asked for
      // separately.
      if (!(await api.call('store', wallet))) {
        throw new WalletException(`Monero store failed: ${await api.call('errorString', wallet)}`);
      }
    });
  }

  /**
   * A failure ends up in the debug log. Use store() where the caller has to know of it.
   */
  async storeQuietly(): Promise<void> {
    await storeQuietly(this.store(), (error) => AppLogger.d(`Monero best-effort store failed: ${error}`));
  }

  /**
   * The engine's scan start can change while a node is bound, so the earlier one is put back
   * afterwards.
   */
  connectToNode(nodeUrl: string): Promise<void> {
    return bindDaemon(this.#engine, 'connectToNode', nodeUrl);
  }

  startRefresh(): Promise<void> {
    return this.#engine.use('startRefresh', (api, wallet) => api.call('startRefresh', wallet));
  }

  /** For a wallet that was made now: it needn't scan what came before. */
  pinScanStartToChainTip(now: Date): Promise<void> {
    return pinScanStart(this.#engine, now);
  }

  rescanFromGenesis(): Promise<void> {
    return this.#engine.use('rescan', async (api, wallet) => {
      // Must come before the rescan: with a later scan start the history before it would be left
      // out.
      await api.call('setRefreshFromBlockHeight', wallet, 0);
      // Settles when the rescan has been set going, not when it is done; progress shows in
      // syncSnapshot().
      await api.call('rescanBlockchainAsync', wallet);
    });
  }

  /**
   * The values are read one after another while the engine scans on, so they needn't belong to the
   * same moment. The error text is only asked for when the status isn't 0.
   */
  syncSnapshot(): Promise<MoneroSyncSnapshot> {
    return this.#engine.use('syncSnapshot', async (api, wallet) => {
      const walletHeight = await api.call('blockChainHeight', wallet);
      const refreshFromHeight = await api.call('getRefreshFromBlockHeight', wallet);
      const isSynchronized = await api.call('synchronized', wallet);
      const isOk = (await api.call('status', wallet)) === 0;
      const error = isOk ? '' : await api.call('errorString', wallet);
      return { walletHeight, refreshFromHeight, isSynchronized, isOk, error };
    });
  }

  daemonSample(): Promise<MoneroDaemonSample> {
    return this.#engine.use('daemonSample', async (api, wallet) => {
      // Asked together, so that the engine needs to ask its daemon only once.
      const [connected, height] = await Promise.all([
        api.call('connected', wallet),
        api.call('daemonBlockChainHeight', wallet),
      ]);
      return { connected, height };
    });
  }

  refreshFromBlockHeight(): Promise<number> {
    return this.#engine.use('refreshFromBlockHeight', (api, wallet) =>
      api.call('getRefreshFromBlockHeight', wallet),
    );
  }

  getBalances(): Promise<MoneroBalances> {
    return this.#engine.use('getBalances', async (api, wallet) => {
      const total = await api.call('balance', wallet);
      const unlocked = await api.call('unlockedBalance', wallet);
      AppLogger.i(`Monero balance read: total=${total} unlocked=${unlocked} (account 0)`);
      return { total, unlocked };
    });
  }

  getHistory(): Promise<readonly MoneroTxRow[]> {
    return this.#engine.use('getHistory', (api, wallet) => api.call('history', wallet));
  }

  /**
   * Rejects on an empty text, so callers needn't check for one.
   */
  getAddress(): Promise<string> {
    return this.#engine.use('getAddress', async (api, wallet) =>
      textOf(await api.call('address', wallet), 'getAddress'),
    );
  }

  getSeed(seedOffset: string): Promise<string> {
    return this.#engine.use('getSeed', async (api, wallet) =>
      textOf(await api.call('seed', wallet, seedOffset), 'getSeed'),
    );
  }

  /**
   * The texts are passed on as the engine gives them, without the check that getSeed makes, so a
   * reader must be ready for an empty one.
   */
  getKeyMaterial(seedOffset: string): Promise<WalletKeyMaterial> {
    return this.#engine.use(
      'getKeyMaterial',
      async (api, wallet) =>
        new WalletKeyMaterial({
          seed: await api.call('seed', wallet, seedOffset),
          secretViewKey: await api.call('secretViewKey', wallet),
          publicViewKey: await api.call('publicViewKey', wallet),
          secretSpendKey: await api.call('secretSpendKey', wallet),
          publicSpendKey: await api.call('publicSpendKey', wallet),
          isWatchOnly: await api.call('watchOnly', wallet),
        }),
    );
  }

  /**
   * The call takes no wallet handle, but it goes through use(), so it too needs an open wallet.
   */
  validateAddress(address: string): Promise<boolean> {
    return this.#engine.use('validateAddress', (api) => api.call('addressValid', address));
  }

  /**
   * Builds the transfer without sending it. A plain amount must lie between 1 and 2^63 - 1,
   * because the engine takes 0 as the order to sweep.
   */
  buildTransaction(request: MoneroTransferRequest): Promise<MoneroPending> {
    return this.#engine.use('buildTransaction', (api, wallet) => buildTransaction(api, wallet, request));
  }

  /** Sends a payment, as often as it is asked to: always the same one. */
  send(bytes: string, isAgain: boolean): Promise<void> {
    // The kind of rejection matters: after a BroadcastUncertainException the payment may have
    // left, so it must not be treated as failed.
    return this.#engine.use('send', (api, wallet) => sendPayment(api, wallet, bytes, isAgain));
  }

  /** Nothing else is built from the coins of payments under way. What was given up must not arrive any more. */
  keepCoins(underWay: readonly string[], givenUp: readonly string[]): Promise<void> {
    return this.#engine.use('keepCoins', (api, wallet) => api.call('keepCoins', wallet, underWay, givenUp));
  }

  txStates(txIds: readonly string[]): Promise<MoneroTxStates> {
    return this.#engine.use('txStates', (api, wallet) => api.call('txStates', wallet, txIds));
  }
}

/**
 * A handle alone doesn't prove success: the engine also gives one for a wallet that it couldn't
 * make, and keeps the fault on it. Throwing here, within the entry, keeps such a wallet from being
 * used.
 */
async function soundWallet(api: MoneroApi, label: string, landing: Promise<number>): Promise<number> {
  const wallet = await landing;
  const error = await walletError(api, wallet);
  if (error !== null) {
    throw new WalletException(`Monero ${label} failed: ${error}`);
  }
  return wallet;
}

/** The engine gives no text where it failed. */
function textOf(text: string, label: string): string {
  if (text === '') {
    throw new WalletException(`Monero ${label} failed: the engine gave an empty text`);
  }
  return text;
}
