import { NetworkException, WalletClosedException } from '../error/exceptions';
import { ChainWallet } from './chain_wallet';
import type { Node } from './node';
import type { PassLoop } from './sync/pass_loop';
import { ConnectingSyncStatus } from './sync_status';

/**
 * The wallet of a chain that it looks at in passes: all but Zano and Monero. `Account` is what it has while it is open,
 * such as its keys or its session with an engine.
 */
export abstract class AccountWallet<Account> extends ChainWallet {
  protected abstract readonly sync: PassLoop;
  #account: Account | null = null;
  #isAccountUnknown = false;

  get isOpen(): boolean {
    return this.#account !== null || this.isAccountUnknown;
  }

  get nodeUrl(): string {
    return this.sync.nodeUrl;
  }

  /** It is open, and its passes still look for the account among those of its phrase. */
  protected get isAccountUnknown(): boolean {
    return !this.isClosed && this.#isAccountUnknown;
  }

  /** Throws unless the wallet is open, so every operation begins with it. */
  protected get account(): Account {
    const account = this.accountOrNull;
    if (account === null) {
      throw this.isAccountUnknown
        ? new NetworkException(`No node has told yet which ${this.coin.displayName} account this is`)
        : this.#notOpen();
    }
    return account;
  }

  /** Null unless the wallet is open and knows it. */
  protected get accountOrNull(): Account | null {
    return this.isClosed ? null : this.#account;
  }

  /** Reads the wallet's file. Null: a pass has to find out first which account is the wallet's. */
  protected abstract openAccount(): Promise<Account | null>;

  /** Ends what the account still does, such as writing its state. */
  protected async closeAccount(_account: Account): Promise<void> {}

  async open(): Promise<void> {
    if (!this.isOpen) {
      await this.enter(() => this.openAccount());
    }
  }

  async connectToNode({ address }: Node): Promise<void> {
    this.sync.connectToNode(address);
  }

  async startSync(): Promise<void> {
    this.sync.start();
  }

  async pauseSync(): Promise<void> {
    this.sync.pause();
  }

  async resumeSync(): Promise<void> {
    this.sync.resume();
  }

  async rescan(): Promise<void> {
    this.sync.restart();
  }

  syncNow(): Promise<void> {
    return this.sync.syncNow();
  }

  /** Wallets with a state of their own write it here. */
  async store(): Promise<void> {}

  /** `generate` and `restore` take in the new account with it. */
  protected async enter(prepare: () => Promise<Account | null>): Promise<void> {
    this.statuses.emit(ConnectingSyncStatus.instance);
    const account = await prepare();
    // Nobody else ends it when the wallet was closed, or opened by somebody else, in the meantime.
    if (account !== null && (this.isClosed || this.#account !== null)) {
      await this.closeAccount(account);
    }
    if (this.isClosed) {
      throw this.#notOpen();
    }
    this.#account ??= account;
    this.#isAccountUnknown = this.#account === null;
  }

  /** For a restore without an answer. Gives whether the wallet is at another node now. A pass has its own rules for that. */
  protected async leaveNode(): Promise<boolean> {
    return !this.isAccountUnknown && this.sync.failOver({ runsPass: false });
  }

  /** For an account that has ended, and begins anew. */
  protected goOnWith(account: Account): void {
    this.#account = account;
  }

  protected async release(): Promise<void> {
    this.sync.close();
    const account = this.#account;
    this.#account = null;
    if (account !== null) {
      await this.closeAccount(account);
    }
  }

  #notOpen(): WalletClosedException {
    const { displayName } = this.coin;
    return new WalletClosedException(
      `${displayName} wallet operation attempted before open() or after close()`,
    );
  }
}
