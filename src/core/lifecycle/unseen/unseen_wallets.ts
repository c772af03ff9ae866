import { delay } from '#/toolkit/timers';
import { addressRules } from '../../address/address_rules';
import { sameAddress } from '../../address/same_address';
import type { CoinType } from '../../coins/coin_type';
import { EngineBusyException, WalletClosedException } from '../../error/exceptions';
import type { ProfileId } from '../../profile/profile_id';
import { swapPayoutAddressOf } from '../../registry/swap_payout_address_of';
import type { WalletRecord } from '../../registry/wallet_record';
import { answerWithin } from '../../wallet/engine/answer_within';
import type { LifecycleWallet, WalletLocation, WalletRestore } from '../../wallet/lifecycle_wallet';
import { keepPhraseTwice } from '../../wallet_files/phrase_file';
import { prepareWalletLocation } from '../add/prepare_wallet_location';
import { engineLimitMs } from '../lend/engine_limit_ms';
import type { WalletServices } from '../wallet_services';
import type { BackedUpWallet } from './backed_up_wallet';
import { OtherWalletException } from './other_wallet_exception';

const retryPauseMs = 2_000;
const attempts = 3;

interface UnseenWalletsParts
  extends Pick<WalletServices, 'engineIdle' | 'files' | 'offlineWalletFactory' | 'secrets' | 'storage'> {
  /** For what went wrong without making the call fail. */
  readonly logFailure: (failure: string, error: unknown) => void;
}

interface UnseenWallet {
  readonly coin: CoinType;
  readonly walletId: string;
  /** Whose it will be. */
  readonly profileId: ProfileId;
}

/** Null: some chains know them only once the wallet was opened with a node. */
export type NewAddresses = Pick<WalletRecord, 'receiveAddress' | 'swapPayoutAddress'>;

type UnseenRestore = UnseenWallet & Required<WalletRestore> & Pick<BackedUpWallet, 'expectedAddress'>;

/**
 * Makes wallets that nobody sees open, and looks into them. Works inside `EngineLease.withEngineReleased` only, for one
 * wallet after the other. What a failed call has made is left to its caller, who knows what else belongs to it; no engine
 * holds it any more.
 */
export class UnseenWallets {
  readonly #parts: UnseenWalletsParts;

  constructor(parts: UnseenWalletsParts) {
    this.#parts = parts;
  }

  create(wallet: UnseenWallet): Promise<NewAddresses> {
    return this.#make(wallet, async (newWallet) => {
      await this.#whenFree(newWallet, () => newWallet.generate());
      const receiveAddress = await this.#addressOrNull(() => newWallet.getAddress());
      const payoutAddress = await this.#addressOrNull(() => swapPayoutAddressOf(newWallet));
      return {
        receiveAddress,
        swapPayoutAddress: payoutAddress === receiveAddress ? null : payoutAddress,
      };
    });
  }

  /**
   * Gives the first address, or fails with an `OtherWalletException`. `list` puts the wallet into its profile's list. Who
   * lists it later has to note before what is being made: a wallet with a password that no list has counts as a lost one.
   */
  async restore(restore: UnseenRestore, list?: (address: string) => Promise<void>): Promise<string> {
    const { coin, derivation, expectedAddress, passphrase, restoreHeight, seed } = restore;
    const rules = await addressRules[coin.name]();
    const begin = async (wallet: LifecycleWallet) => {
      await this.#whenFree(wallet, () => wallet.restore({ seed, passphrase, restoreHeight, derivation }));
      const address = await wallet.getAddress();
      if (!sameAddress(rules, address, expectedAddress)) {
        throw new OtherWalletException();
      }
      return address;
    };
    return this.#make(restore, begin, list);
  }

  /** Of a phrase whose wallet nobody keeps: the caller deletes its files. */
  firstAddress(location: WalletLocation, restore: WalletRestore): Promise<string> {
    return this.#use(location, async (wallet) => {
      await this.#whenFree(wallet, () => wallet.restore(restore));
      return wallet.getAddress();
    });
  }

  /** What `read` finds in a wallet that is there. */
  lookInto<T>(location: WalletLocation, read: (wallet: LifecycleWallet) => Promise<T>): Promise<T> {
    return this.#use(location, async (wallet) => {
      await this.#whenFree(wallet, () => wallet.open());
      return read(wallet);
    });
  }

  async #make<T>(
    { coin, profileId, walletId }: UnseenWallet,
    begin: (wallet: LifecycleWallet) => Promise<T>,
    list: (made: T) => Promise<void> = async () => {},
  ): Promise<T> {
    const { storage } = this.#parts;
    const places = { ...this.#parts, profileId: () => profileId };
    const location = await prepareWalletLocation(places, { coin, walletId });
    const made = await this.#use(location, async (wallet) => {
      const made = await begin(wallet);
      await wallet.store();
      await keepPhraseTwice(this.#parts.files, walletId);
      return made;
    });
    // Not in there, which goes on when it was given up: both would come back after all else was erased.
    await list(made);
    // At last, because it makes the wallet count. A start that finds it listed without a password takes it off the list.
    await storage.saveWalletPassword(walletId, location.password);
    return made;
  }

  async #use<T>(location: WalletLocation, use: (wallet: LifecycleWallet) => Promise<T>): Promise<T> {
    const { engineIdle, offlineWalletFactory } = this.#parts;
    const wallet = await offlineWalletFactory(location);
    try {
      return await answerWithin(use(wallet), engineLimitMs);
    } finally {
      await this.#closeQuietly(wallet);
      await engineIdle();
    }
  }

  /** Tries again while the wallet before still holds the engine. */
  async #whenFree(wallet: LifecycleWallet, enter: () => Promise<unknown>): Promise<void> {
    for (let attempt = 1; ; attempt += 1) {
      try {
        await enter();
        return;
      } catch (error) {
        if (!(error instanceof EngineBusyException) || attempt === attempts) {
          throw error;
        }
      }
      await this.#parts.engineIdle();
      await delay(retryPauseMs);
      if (wallet.isClosed) {
        throw new WalletClosedException('given up while the engine was busy');
      }
    }
  }

  async #closeQuietly(wallet: LifecycleWallet): Promise<void> {
    try {
      await wallet.close();
    } catch (error) {
      this.#parts.logFailure('wallet close failed', error);
    }
  }

  async #addressOrNull(read: () => Promise<string>): Promise<string | null> {
    try {
      return (await read()) || null;
    } catch (error) {
      this.#parts.logFailure('the address of a new wallet is not known yet', error);
      return null;
    }
  }
}
