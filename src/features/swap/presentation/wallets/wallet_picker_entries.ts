/*
 * Builds the flat lists that the wallet pickers draw, one for who pays and one for who is paid.
 * Both come from the arguments alone, and headers appear only where there are two or more groups
 * to tell apart. Whoever draws an entry branches on its kind to reach its data.
 */
import { CoinType } from '#/core/coins/coin_type';
import type { Contact } from '#/core/contacts/contact';
import type { WalletRecord } from '#/core/registry/wallet_record';
import { SwapFormMessages } from '#/l10n/swap_form_messages';

export type WalletPickerEntry =
  | { readonly kind: 'header'; readonly text: string }
  | { readonly kind: 'wallet'; readonly wallet: WalletRecord }
  | { readonly kind: 'contact'; readonly contact: Contact }
  /** Whoever pays has their coins somewhere else. */
  | { readonly kind: 'external' };

interface Payers {
  readonly wallets: readonly WalletRecord[];
  readonly externalOption: boolean;
}

export function payingEntries({ wallets, externalOption }: Payers): readonly WalletPickerEntry[] {
  const coins = new Set(wallets.map(({ coin }) => coin));
  // Going through CoinType.values instead of the wallets gives the groups the same order however
  // the wallets are sorted, and a coin without wallets gets no header.
  const groups = CoinType.values.filter((coin) => coins.has(coin));
  return [
    ...(externalOption ? [{ kind: 'external' } as const] : []),
    ...(groups.length < 2
      ? wallets.map(walletEntry)
      : groups.flatMap((coin) => [
          header(coin.displayName),
          ...wallets.filter((wallet) => wallet.coin === coin).map(walletEntry),
        ])),
  ];
}

interface Payees {
  readonly wallets: readonly WalletRecord[];
  readonly contacts: readonly Contact[];
  readonly query: string;
}

export function paidEntries({ wallets, contacts, query }: Payees): readonly WalletPickerEntry[] {
  // A blank query becomes the empty string, which every text includes, so everybody is found. A
  // null text counts as empty and matches only then.
  const wanted = query.trim().toLowerCase();
  const matches = (...texts: readonly (string | null)[]) =>
    texts.some((text) => (text ?? '').toLowerCase().includes(wanted));
  const own = wallets.filter((wallet) => matches(wallet.displayName, wallet.providerPayoutAddress));
  const known = contacts.filter(({ address, alias, name }) => matches(name, alias, address));
  // Decided after the search: when a query finds contacts but no wallets, they stand without a
  // header.
  const hasBoth = own.length > 0 && known.length > 0;
  return [
    ...(hasBoth ? [header(SwapFormMessages.myWallets)] : []),
    ...own.map(walletEntry),
    ...(hasBoth ? [header(SwapFormMessages.addressBook)] : []),
    ...known.map((contact) => ({ kind: 'contact', contact }) as const),
  ];
}

const header = (text: string) => ({ kind: 'header', text }) as const;
const walletEntry = (wallet: WalletRecord) => ({ kind: 'wallet', wallet }) as const;
