/*
 * Shows the orders in a sheet that follows the bloc. A refresh is asked for on opening, and
 * changes to the orders reach the list through the subscription. When the deposit stage leaves
 * 'none', as after sending from a tile, the sheet closes by itself.
 */
import { SwapSheet } from '#/features/swap/presentation/parts/swap_sheet';
import { RampMessages } from '#/l10n/ramp_messages';
import type { Router } from '#/toolkit/navigation/router';
import { useCloseWith } from '#/toolkit/navigation/use_close_with';
import { useRoute } from '#/toolkit/navigation/use_route';
import { showSheet } from '#/toolkit/overlays/show_sheet';
import { useBlocListener } from '#/toolkit/use_bloc_listener';
import { useBlocState } from '#/toolkit/use_bloc_state';
import type { RampBloc } from '../state/ramp_bloc';
import { RampOrdersRefreshed } from '../state/ramp_event';
import { RampOrders } from './ramp_orders';

const sizes = { initial: 0.6, min: 0.4, max: 0.92 };

/** This wallet's purchases and sales, as they are now. */
export function showRampOrdersSheet(router: Router, ramp: RampBloc): Promise<null> {
  // Added before the sheet is shown and not waited for: the sheet opens with the orders at hand.
  ramp.add(new RampOrdersRefreshed());
  return showSheet<null>(router, () => <RampOrdersSheet ramp={ramp} />, {
    label: RampMessages.orders,
    transparent: true,
    sizes,
  });
}

function RampOrdersSheet({ ramp }: { ramp: RampBloc }) {
  const route = useRoute();
  const state = useBlocState(ramp, (state) => state);
  useCloseWith(ramp);
  // The screen below tells how the deposit comes along.
  useBlocListener(ramp, ({ depositStage }) => {
    // The opposite of the deposit sheet's test: this one leaves as soon as a deposit is under way.
    if (depositStage !== 'none') {
      route.close();
    }
  });
  return (
    <SwapSheet title={RampMessages.orders} onClose={() => route.close()}>
      <RampOrders state={state} add={(event) => ramp.add(event)} />
    </SwapSheet>
  );
}
