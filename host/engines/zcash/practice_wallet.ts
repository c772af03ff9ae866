import { Turns } from '#/toolkit/turns';
import { EngineRefusal } from '../engine_refusal';
import { SealedFile } from '../sealed_file';
import type { Ledger } from './ledger';
import { emptyContent, type PracticeAccount, type WalletContent } from './wallet_content';
import { type OwnTransaction, viewWallet, type WalletView } from './wallet_view';

/** The wallet that is open in an engine. */
export class PracticeWallet {
  readonly #file: SealedFile<WalletContent>;
  readonly #ledger: Ledger;
  readonly #turns = new Turns();
  #content: WalletContent;
  #isClosed = false;
  /** How callers name its transactions, by their ids. */
  readonly #rows = new Map<string, number>();
  #view: { readonly key: readonly unknown[]; readonly value: WalletView } | null = null;
  /** Runs ahead of what is saved, which a scan brings up again after a crash. */
  scannedHeight: number | null;

  private constructor(file: SealedFile<WalletContent>, content: WalletContent, ledger: Ledger) {
    this.#file = file;
    this.#content = content;
    this.#ledger = ledger;
    this.scannedHeight = content.scannedHeight;
  }

  /** Makes the file when there is none. */
  static async open(
    path: string,
    password: string,
    ledger: Ledger,
  ): Promise<PracticeWallet | 'wrongPassword' | 'damaged'> {
    const opened = await SealedFile.open<WalletContent>(path, password);
    if (opened !== 'missing') {
      return typeof opened === 'string' ? opened : new PracticeWallet(opened.file, opened.content, ledger);
    }
    const file = await SealedFile.create(path, password, emptyContent);
    if (file === 'taken') {
      throw new EngineRefusal('Another engine has just made this wallet.');
    }
    return new PracticeWallet(file, emptyContent, ledger);
  }

  get accountOrNull(): PracticeAccount | null {
    return this.#content.account;
  }

  get account(): PracticeAccount {
    if (!this.#content.account) {
      throw new EngineRefusal('The wallet has no account yet.');
    }
    return this.#content.account;
  }

  /** What it knows of the ledger by now. */
  get view(): WalletView {
    const key = [this.#content, this.scannedHeight, this.#ledger.transactions.size];
    if (!this.#view || key.some((part, index) => part !== this.#view?.key[index])) {
      const value = viewWallet(this.account, this.#content, this.scannedHeight ?? 0, this.#ledger);
      this.#view = { key, value };
    }
    return this.#view.value;
  }

  /** It never changes while the wallet is open. */
  rowOf({ transaction: { id } }: OwnTransaction): number {
    const row = this.#rows.get(id) ?? this.#rows.size;
    this.#rows.set(id, row);
    return row;
  }

  transactionAt(row: number): OwnTransaction {
    const found = this.view.transactions.find((own) => this.rowOf(own) === row);
    if (!found) {
      throw new EngineRefusal('There is no such transaction.');
    }
    return found;
  }

  /** One change after the other. It counts once it is saved: a disk that fails changes nothing. */
  change(change: (content: WalletContent) => Partial<WalletContent>): Promise<void> {
    return this.#turns.take(async () => {
      if (this.#isClosed) {
        throw new EngineRefusal('The wallet is closed.');
      }
      await this.#write(change(this.#content));
    });
  }

  /** Does nothing once it is closed: by then its file can be another wallet's. */
  save(): Promise<void> {
    return this.#turns.take(async () => {
      if (!this.#isClosed) {
        await this.#write({});
      }
    });
  }

  close(): Promise<void> {
    return this.#turns.take(async () => {
      this.#isClosed = true;
      await this.#write({});
    });
  }

  async #write(changes: Partial<WalletContent>): Promise<void> {
    const content = { ...this.#content, scannedHeight: this.scannedHeight, ...changes };
    await this.#file.write(content);
    this.#content = content;
  }
}
