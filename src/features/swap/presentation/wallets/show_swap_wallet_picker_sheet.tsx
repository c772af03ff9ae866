/*
 * Opens a sheet in which the user picks the address that receives the coins of a swap. It gathers
 * the coin's visible wallets, the contacts and the alias service for PaidWalletPicker, and the
 * picked address closes the route, which settles the promise.
 */
import { aliasServiceToken } from '#/core/aliases/alias_service';
import type { CoinType } from '#/core/coins/coin_type';
import { contactsCubitToken } from '#/features/contacts/presentation/contacts_cubit';
import { SwapFormMessages } from '#/l10n/swap_form_messages';
import { deviceToken } from '#/platform/device';
import type { StateHolder } from '#/toolkit/bloc';
import { sl } from '#/toolkit/locator';
import type { Route } from '#/toolkit/navigation/route';
import type { Router } from '#/toolkit/navigation/router';
import { showSwapSheet } from '../parts/show_swap_sheet';
import { PaidWalletPicker } from './paid_wallet_picker';
import { visibleWallets } from './visible_wallets';

/** Lets the user say who gets the coins. Resolves with an address, or null when nobody is chosen. */
export function showSwapWalletPickerSheet<State>(
  router: Router,
  holder: StateHolder<State>,
  coin: CoinType,
): Promise<string | null> {
  const options = { title: SwapFormMessages.receiveTo, holder };
  // Wallets without a payout address are dropped first, as the sheet has to end with an address.
  // The alias service may not be registered, and the picker gets null then. The clipboard is read
  // only when the picker asks for it.
  return showSwapSheet(router, options, (route: Route<string>) => (
    <PaidWalletPicker
      wallets={visibleWallets(coin).filter(({ providerPayoutAddress }) => providerPayoutAddress !== null)}
      contacts={sl.get(contactsCubitToken).forCoin(coin)}
      aliases={sl.isRegistered(aliasServiceToken) ? sl.get(aliasServiceToken) : null}
      readClipboard={() => sl.get(deviceToken).clipboard.readText()}
      onPick={(address) => route.close(address)}
    />
  ));
}
