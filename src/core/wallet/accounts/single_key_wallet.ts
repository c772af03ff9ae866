import type { FileSystem } from '#/platform/files/file_system';
import type { BackgroundJobs } from '#/platform/jobs/background_jobs';
import type { Bip39Phrase } from '../../bip39/bip32_private_key';
import { generateBip39Mnemonic } from '../../bip39/generate_bip39_mnemonic';
import { mnemonicToRestore } from '../../bip39/mnemonic_to_restore';
import { WalletClosedException } from '../../error/exceptions';
import { KeyFile, type KeyFileLocation } from '../../keystore/key_file';
import type { WalletKeys } from '../../keystore/wallet_keys';
import { AccountWallet } from '../account_wallet';
import type { WalletRestore } from '../lifecycle_wallet';
import { PaymentFile } from '../payments/payment_file';
import { WalletKeyMaterial } from '../wallet_key_material';
import type { AccountAccess } from './account_access';
import type { SingleKeyFile } from './single_key_file';

interface KeyServices {
  readonly files: FileSystem;
  readonly jobs: BackgroundJobs;
}

/** A wallet with one account, whose key it holds while it is open. Its file has only the phrase. */
export abstract class SingleKeyWallet<Account> extends AccountWallet<Account> {
  protected readonly payments: PaymentFile;
  readonly #file: KeyFileLocation;
  readonly #jobs: BackgroundJobs;
  readonly #keyFile: KeyFile<WalletKeys>;
  readonly #kind: SingleKeyFile<Account>;

  constructor(file: KeyFileLocation, { files, jobs }: KeyServices, kind: SingleKeyFile<Account>) {
    super();
    this.#file = file;
    this.#jobs = jobs;
    this.#keyFile = new KeyFile(files, kind);
    this.payments = new PaymentFile(files, file.path, () => this.isClosed);
    this.#kind = kind;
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
      const mnemonic = await mnemonicToRestore(seed, this.#kind.label);
      return this.#make({ mnemonic, passphrase });
    });
  }

  async getKeyMaterial(): Promise<WalletKeyMaterial> {
    const { mnemonic, passphrase } = await this.#keyFile.read(this.#file);
    return new WalletKeyMaterial({ seed: mnemonic, passphrase, derivation: `BIP44 · ${this.#kind.path}` });
  }

  async getRestoreInfo(): Promise<string> {
    return (await this.#keyFile.read(this.#file)).mnemonic;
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
    return this.#kind.account(await this.#keyFile.read(this.#file), this.#jobs);
  }

  protected override closeAccount(_account: Account): Promise<void> {
    return this.payments.settled();
  }

  async #make({ mnemonic, passphrase }: Bip39Phrase): Promise<Account> {
    if (this.isClosed) {
      // Whoever closed it has deleted its file.
      throw new WalletClosedException(`${this.#kind.label} wallet closed`);
    }
    await this.#keyFile.write(this.#file, { mnemonic, passphrase });
    return this.#kind.account({ mnemonic, passphrase }, this.#jobs);
  }
}
