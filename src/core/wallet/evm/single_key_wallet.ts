import type { FileSystem } from '#/platform/files/file_system';
import type { BackgroundJob, BackgroundJobs } from '#/platform/jobs/background_jobs';
import type { Bip39Phrase } from '../../bip39/bip32_private_key';
import { generateBip39Mnemonic } from '../../bip39/generate_bip39_mnemonic';
import { mnemonicToRestore } from '../../bip39/mnemonic_to_restore';
import { WalletClosedException, WalletException } from '../../error/exceptions';
import type { KeyFileLocation } from '../../keystore/key_file';
import { errorType } from '../../utils/error_type';
import { AccountWallet } from '../account_wallet';
import type { WalletRestore } from '../lifecycle_wallet';
import { PaymentFile } from '../payments/payment_file';
import { WalletKeyMaterial } from '../wallet_key_material';
import type { AccountAccess } from './account_access';
import { EvmKeystore } from './evm_keystore';

interface KeyRules<Account> {
  /** The chain, as messages name it. */
  readonly label: 'Ethereum' | 'TRON';
  readonly path: string;
  /** Gives the private key at that path. */
  readonly keyJob: BackgroundJob<Bip39Phrase, Uint8Array>;
  readonly accountOf: (key: Uint8Array) => Account;
}

interface KeyServices {
  readonly files: FileSystem;
  readonly jobs: BackgroundJobs;
}

/** A wallet with one account, whose key it holds while it is open. Its file has only the phrase. */
export abstract class SingleKeyWallet<Account> extends AccountWallet<Account> {
  protected readonly payments: PaymentFile;
  readonly #file: KeyFileLocation;
  readonly #jobs: BackgroundJobs;
  readonly #keystore: EvmKeystore;
  readonly #rules: KeyRules<Account>;

  constructor(file: KeyFileLocation, { files, jobs }: KeyServices, rules: KeyRules<Account>) {
    super();
    this.#file = file;
    this.#jobs = jobs;
    this.#keystore = new EvmKeystore(files, rules.label);
    this.payments = new PaymentFile(files, file.path, () => this.isClosed);
    this.#rules = rules;
  }

  async generate(): Promise<string> {
    this.ensureNotOpen('generate');
    const mnemonic = await generateBip39Mnemonic();
    await this.enter(() => this.#make({ mnemonic, passphrase: '' }));
    return mnemonic;
  }

  async restore({ passphrase, seed }: WalletRestore): Promise<void> {
    this.ensureNotOpen('restore');
    await this.enter(async () => {
      const mnemonic = await mnemonicToRestore(seed, this.#rules.label);
      return this.#make({ mnemonic, passphrase });
    });
  }

  async getKeyMaterial(): Promise<WalletKeyMaterial> {
    const { mnemonic, passphrase } = await this.#keystore.read(this.#file);
    return new WalletKeyMaterial({ seed: mnemonic, passphrase, derivation: `BIP44 · ${this.#rules.path}` });
  }

  async getRestoreInfo(): Promise<string> {
    return (await this.#keystore.read(this.#file)).mnemonic;
  }

  protected accessAt<Rpc>(rpc: () => Promise<Rpc>): AccountAccess<Account, Rpc> {
    const isClosed = () => this.isClosed;
    return {
      get isClosed() {
        return isClosed();
      },
      account: () => this.account,
      rpc,
      leaveNode: () => this.sync.failOver({ runsPass: false }),
    };
  }

  /** A payment has left: its row and the new balance are to show. */
  protected onSent(): void {
    this.statuses.tellNews();
    this.sync.request();
  }

  protected async openAccount(): Promise<Account> {
    await this.payments.open();
    return this.#deriveAccount(await this.#keystore.read(this.#file));
  }

  protected override closeAccount(_account: Account): Promise<void> {
    return this.payments.settled();
  }

  async #make(phrase: Bip39Phrase): Promise<Account> {
    if (this.isClosed) {
      // Whoever closed it has deleted its file.
      throw new WalletClosedException(`${this.#rules.label} wallet closed`);
    }
    await this.#keystore.write(this.#file, phrase);
    return this.#deriveAccount(phrase);
  }

  async #deriveAccount(phrase: Bip39Phrase): Promise<Account> {
    const { accountOf, keyJob, label } = this.#rules;
    try {
      return accountOf(await this.#jobs.run(keyJob, phrase));
    } catch (error) {
      // Its text may quote the phrase.
      throw new WalletException(`Could not derive the ${label} account (${errorType(error)})`);
    }
  }
}
