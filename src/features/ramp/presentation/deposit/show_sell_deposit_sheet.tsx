/*
 * Opens a sheet over the given router and draws the deposit that the ramp bloc holds. State flows
 * from the bloc into the view, the confirming tap goes back to it as an event, and the sheet
 * closes its own route once the bloc's stage returns to 'none'.
 */
import { useState } from 'react';
import { RampMessages } from '#/l10n/ramp_messages';
import type { Router } from '#/toolkit/navigation/router';
import { useCloseWith } from '#/toolkit/navigation/use_close_with';
import { usePopScope } from '#/toolkit/navigation/use_pop_scope';
import { useRoute } from '#/toolkit/navigation/use_route';
import { showSheet } from '#/toolkit/overlays/show_sheet';
import { useBlocListener } from '#/toolkit/use_bloc_listener';
import { useBlocState } from '#/toolkit/use_bloc_state';
import type { RampBloc } from '../state/ramp_bloc';
import { RampDepositConfirmed } from '../state/ramp_event';
import { SellDepositView } from './sell_deposit_view';

/** Lets the user send the coins of a sale. It goes when they have left; who closes it before calls that off. */
export function showSellDepositSheet(router: Router, ramp: RampBloc): Promise<null> {
  return showSheet<null>(router, () => <SellDepositSheet ramp={ramp} />, {
    label: RampMessages.sendToMoonPay,
    transparent: true,
  });
}

function SellDepositSheet({ ramp }: { ramp: RampBloc }) {
  const route = useRoute();
  const state = useBlocState(ramp, (state) => state);
  useCloseWith(ramp);
  // The value is false only during 'sending' and true at every other stage.
  usePopScope(state.depositStage !== 'sending');
  useBlocListener(ramp, ({ depositStage }) => {
    if (depositStage === 'none') {
      route.close();
    }
  });
  // While the sheet closes it shows what it showed last.
  const [shown, setShown] = useState(state);
  // Setting state during render makes React render again at once with the new value; the
  // comparison with shown stops that from looping. A state without a draft is passed over, so the
  // last draft stays visible.
  if (state.draft && state !== shown) {
    setShown(state);
  }
  const { coin, depositFailure, depositStage, draft } = shown;
  return (
    draft && (
      <SellDepositView
        draft={draft}
        coin={coin}
        isSending={depositStage === 'sending'}
        failure={depositFailure}
        onConfirm={() => ramp.add(new RampDepositConfirmed())}
      />
    )
  );
}
