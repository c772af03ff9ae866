/*
 * Shows who pays for the swap and, where there is a choice, lets the user open another wallet. The
 * bloc's state decides whether the open wallet or the outside is named, and a tap leads to
 * showSwapWalletSwitcher.
 */
import { walletRegistryToken } from '#/core/registry/wallet_registry';
import { SwapRoute } from '#/core/swaps/swap_route';
import { SwapFormMessages } from '#/l10n/swap_form_messages';
import { sl } from '#/toolkit/locator';
import { useRouter } from '#/toolkit/navigation/use_router';
import { useBlocState } from '#/toolkit/use_bloc_state';
import type { UnifiedSwapBloc } from '../unified_swap_bloc';
import { showSwapWalletSwitcher } from './show_swap_wallet_switcher';
import { SwapSourceWalletRow } from './swap_source_wallet_row';
import { canSwitchWallet } from './visible_wallets';

interface SwapPayerProps {
  readonly swap: UnifiedSwapBloc;
  readonly walletId: string;
}

/** Who pays: the open wallet, or somebody from outside. */
export function SwapPayer({ swap, walletId }: SwapPayerProps) {
  const router = useRouter();
  const { coin: openCoin, direction, from } = useBlocState(swap, (state) => state);
  // In this direction the coins come from outside, so the wallet found by walletId below isn't
  // named.
  const isExternal = direction === 'onboard';
  // For the outside the coin follows from the asset that is paid. Without a coin, or without
  // another wallet to switch to, onSwitch stays undefined and the row can't be tapped.
  const coin = isExternal ? SwapRoute.walletCoinFor(from) : openCoin;
  const wallet = sl.get(walletRegistryToken).byId(walletId);
  const title = SwapFormMessages.sendFrom;
  return (
    <SwapSourceWalletRow
      name={
        isExternal ? SwapFormMessages.externalWallet : (wallet?.displayName ?? SwapFormMessages.noWallets)
      }
      onSwitch={
        coin && canSwitchWallet(coin)
          ? () => void showSwapWalletSwitcher(router, swap, { coin, title, isExternal })
          : undefined
      }
    />
  );
}
