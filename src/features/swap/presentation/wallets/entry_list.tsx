/*
 * Lays out the picker's entries as one list in the order given. Headers are drawn here, and every
 * other kind is left to the caller's buildRow.
 */
import type { ReactNode } from 'react';
import styles from './entry_list.module.css';
import type { WalletPickerEntry } from './wallet_picker_entries';

interface EntryListProps {
  readonly entries: readonly WalletPickerEntry[];
  readonly buildRow: (entry: WalletPickerEntry) => ReactNode;
}

/** Rows, and the titles above them. */
export function EntryList({ entries, buildRow }: EntryListProps) {
  return (
    <ul className={styles.list}>
      {entries.map((entry) => (
        <li key={keyOf(entry)}>
          {entry.kind === 'header' ? <h3 className={styles.header}>{entry.text}</h3> : buildRow(entry)}
        </li>
      ))}
    </ul>
  );
}

/**
 * The kind is part of the key, so a wallet and a contact with the same id don't clash. Headers go
 * by their text, which therefore must not repeat within a list.
 */
function keyOf(entry: WalletPickerEntry): string {
  switch (entry.kind) {
    case 'header':
      return `header ${entry.text}`;
    case 'wallet':
      return `wallet ${entry.wallet.id}`;
    case 'contact':
      return `contact ${entry.contact.id}`;
    case 'external':
      return 'external';
  }
}
