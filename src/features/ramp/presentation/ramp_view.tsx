/*
 * Connects the screen to its bloc, the router, the clipboard and the sheets. The bloc is got for
 * `walletId` and started with the first flow and asset; the `flow` prop is also sent as an event
 * of its own whenever it changes. State comes down through `useBlocState`, and events go back up
 * through `add`.
 */
import { type ReactNode, useLayoutEffect } from 'react';
import { applyKeypadKey, keypadInputFrom } from '#/core/money/keypad_input';
import { deviceToken } from '#/platform/device';
import { sl } from '#/toolkit/locator';
import { useRoute } from '#/toolkit/navigation/use_route';
import { useRouter } from '#/toolkit/navigation/use_router';
import { useBloc } from '#/toolkit/use_bloc';
import { useBlocState } from '#/toolkit/use_bloc_state';
import type { RampFlow } from '../domain/ramp_flow';
import { showRampAssetSheet } from './form/show_ramp_asset_sheet';
import { showRampOrdersSheet } from './orders/show_ramp_orders_sheet';
import { RampScreen } from './ramp_screen';
import { rampBlocToken } from './state/ramp_bloc';
import {
  RampAmountChanged,
  RampAssetSelected,
  type RampEvent,
  RampFlowChanged,
  RampStarted,
} from './state/ramp_event';
import { useRampReactions } from './use_ramp_reactions';

interface RampViewProps {
  readonly walletId: string;
  readonly flow: RampFlow;
  /** What is bought or sold at first. */
  readonly assetId: string | null;
  readonly tabs: ReactNode;
}

/** Buying with and selling from the open wallet. Another wallet needs another view. */
export function RampView({ walletId, flow, assetId, tabs }: RampViewProps) {
  const router = useRouter();
  const route = useRoute();
  const ramp = useBloc(
    () => sl.get(rampBlocToken, walletId),
    (ramp) => ramp.add(new RampStarted({ flow, assetId })),
  );
  const state = useBlocState(ramp, (state) => state);
  const add = (event: RampEvent) => ramp.add(event);
  useRampReactions(ramp);
  // A layout effect runs before the browser paints, so the event is out before the new flow is
  // seen. It also runs on mount, when `RampStarted` has already carried the same flow.
  useLayoutEffect(() => ramp.add(new RampFlowChanged({ flow })), [ramp, flow]);

  return (
    <RampScreen
      state={state}
      add={add}
      tabs={tabs}
      onKey={(key) => {
        // Read from the bloc and not from the render, so that a second key pressed before the next
        // render builds on the first.
        const { amountDecimals, amountText } = ramp.state;
        add(new RampAmountChanged({ text: applyKeypadKey(amountText, key, amountDecimals) }));
      }}
      onPaste={async () => {
        const copied = await sl.get(deviceToken).clipboard.readText();
        // The decimals are read after the clipboard has answered, so they are those of the asset
        // chosen by then. Empty text leaves the amount alone.
        const text = keypadInputFrom(copied ?? '', ramp.state.amountDecimals);
        if (text !== '') {
          add(new RampAmountChanged({ text }));
        }
      }}
      onPickAsset={async () => {
        const asset = await showRampAssetSheet(router, ramp);
        if (asset) {
          add(new RampAssetSelected({ assetId: asset.id }));
        }
      }}
      onShowOrders={() => void showRampOrdersSheet(router, ramp)}
      onLeave={() => (route.canPop ? route.close() : router.go('/'))}
    />
  );
}
