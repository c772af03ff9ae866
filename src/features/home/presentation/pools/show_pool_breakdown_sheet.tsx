/*
 * Opens the pool breakdown as a sheet that follows the home's state while it is open. Balances and
 * the shield button change with the home, and the sheet closes when the home does. Whether amounts
 * are hidden is fixed on opening.
 */
import { showCardSheet } from '#/design_system/surfaces/card_sheet';
import { PoolMessages } from '#/l10n/pool_messages';
import type { StateHolder } from '#/toolkit/bloc';
import type { Router } from '#/toolkit/navigation/router';
import { useCloseWith } from '#/toolkit/navigation/use_close_with';
import { useRoute } from '#/toolkit/navigation/use_route';
import { useBlocState } from '#/toolkit/use_bloc_state';
import type { WalletHomeState } from '../wallet_home_state';
import { PoolBreakdownView } from './pool_breakdown_view';

interface PoolBreakdownSheetProps {
  readonly home: StateHolder<WalletHomeState>;
  readonly hideAmounts: boolean;
  /** The user wants the transparent funds shielded. The sheet has closed by then. */
  readonly onShield: () => void;
}

export async function showPoolBreakdownSheet(router: Router, props: PoolBreakdownSheetProps): Promise<void> {
  await showCardSheet(router, PoolMessages.poolBreakdownTitle, () => <PoolBreakdownSheet {...props} />);
}

function PoolBreakdownSheet({ home, hideAmounts, onShield }: PoolBreakdownSheetProps) {
  const route = useRoute();
  useCloseWith(home);
  // What is left in `funds` goes to the view as it is: coin, pool balances and unshielded balance.
  const { canShield, poolActionBusy, ...funds } = useBlocState(
    home,
    ({ canShield, coin, poolActionBusy, poolBalances, unshieldedBalance }) => ({
      canShield,
      coin,
      poolActionBusy,
      poolBalances,
      unshieldedBalance,
    }),
  );
  // The order matters: `onShield` may lead to another sheet, and this one must be gone by then.
  const start = () => {
    route.close();
    onShield();
  };
  return (
    <PoolBreakdownView
      {...funds}
      hideAmounts={hideAmounts}
      shield={canShield ? { isBusy: poolActionBusy, start } : undefined}
      onClose={() => route.close()}
    />
  );
}
