/*
 * Turns rows of sent payments into the content of backup records and back. The transaction key
 * stays out of that content and reaches rowOf as an argument of its own.
 */
import type { TransactionKey } from '../../database/change_rows';
import type { SentRecipientRow } from '../../database/sent_recipients_data_source';
import type { JsonObject } from '../../utils/json_object';
import { sentRecipientsSection } from '../format/sections/payment_sections';
import { WalletRowsCollector } from './wallet_rows_collector';

/** To whom payments went. */
export class SentRecipientsCollector extends WalletRowsCollector<SentRecipientRow> {
  readonly codec = sentRecipientsSection;

  protected contentOf({ address, alias }: SentRecipientRow): JsonObject | null {
    // Null, since without an address an alias names nobody.
    return address === '' ? null : { address, alias };
  }

  protected rowOf(key: TransactionKey, { address, alias }: JsonObject): SentRecipientRow {
    return { ...key, address: String(address), alias: String(alias) };
  }
}
