/*
 * Draws the list of those who can pay for a swap: the given wallets and, where it is offered,
 * somebody outside. The props become entries through payingEntries, and a tap goes back to the
 * caller through onPick, as a wallet's id or as null for the outside. Nothing is remembered here,
 * so the chosen row moves only when activeWalletId does.
 */
import type { WalletRecord } from '#/core/registry/wallet_record';
import { EntryList } from './entry_list';
import styles from './entry_list.module.css';
import { ExternalWalletRow } from './external_wallet_row';
import { payingEntries } from './wallet_picker_entries';
import { WalletPickerRow } from './wallet_picker_row';

interface PayingWalletPickerProps {
  readonly wallets: readonly WalletRecord[];
  /** Offers that somebody pays from outside. */
  readonly externalOption: boolean;
  /** Null: the outside pays. */
  readonly activeWalletId: string | null;
  /** Null: the outside. */
  readonly onPick: (walletId: string | null) => void;
  /** When there is nothing to choose from. */
  readonly emptyText: string;
}

/** Who pays. */
export function PayingWalletPicker({
  wallets,
  externalOption,
  activeWalletId,
  onPick,
  emptyText,
}: PayingWalletPickerProps) {
  // The outside is an entry of its own, so emptyText shows only when there are no wallets and
  // externalOption is false.
  const entries = payingEntries({ wallets, externalOption });
  return entries.length === 0 ? (
    <p className={styles.empty}>{emptyText}</p>
  ) : (
    <EntryList
      entries={entries}
      buildRow={(entry) =>
        entry.kind === 'wallet' ? (
          <WalletPickerRow
            wallet={entry.wallet}
            address={entry.wallet.receiveAddress}
            isChosen={entry.wallet.id === activeWalletId}
            onTap={() => onPick(entry.wallet.id)}
          />
        ) : (
          <ExternalWalletRow isChosen={activeWalletId === null} onTap={() => onPick(null)} />
        )
      }
    />
  );
}
