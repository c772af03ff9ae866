import type { CoinType } from '#/core/coins/coin_type';
import type { SentRecipientsDataSource } from '#/core/database/sent_recipients_data_source';
import type { SaveNote } from '#/core/notes/save_note';
import { SaveNoteParams } from '#/core/notes/save_note_params';
import { AppLogger } from '#/core/utils/logger';
import { isSaveableAddress } from './is_saveable_address';

export interface SentPayment {
  readonly coin: CoinType;
  readonly txId: string;
  readonly address: string;
  /** Empty when it was paid to the address as such. */
  readonly alias: string;
  /** Empty when there is none to keep. */
  readonly note: string;
}

interface PaymentRecordsParts {
  readonly saveNote: Pick<SaveNote, 'call'>;
  readonly recipients: Pick<SentRecipientsDataSource, 'remember'>;
}

/** Writes down what no chain tells later, under the wallet that pays: when the answer comes, another one can be open. */
export class PaymentRecords {
  readonly #parts: PaymentRecordsParts;
  readonly #walletId: string;

  constructor(walletId: string, parts: PaymentRecordsParts) {
    this.#parts = parts;
    this.#walletId = walletId;
  }

  /** Never fails: an error told after the payment would make people pay again. */
  async write(payment: SentPayment): Promise<void> {
    await Promise.all([this.#rememberRecipient(payment), this.#saveNote(payment)]);
  }

  async #rememberRecipient({ address, alias, coin, txId }: SentPayment): Promise<void> {
    if (!isSaveableAddress(address, coin)) {
      return;
    }
    try {
      await this.#parts.recipients.remember({ address, alias, txId, walletId: this.#walletId });
    } catch (error) {
      AppLogger.w(`Failed to remember the recipient of a payment (ignored): ${error}`);
    }
  }

  async #saveNote({ note, txId }: SentPayment): Promise<void> {
    if (note === '') {
      return;
    }
    const saved = await this.#parts.saveNote.call(
      new SaveNoteParams({ note, txId, walletId: this.#walletId }),
    );
    if (!saved.ok) {
      AppLogger.w(`Failed to save send note (ignored): ${saved.failure.message}`);
    }
  }
}
