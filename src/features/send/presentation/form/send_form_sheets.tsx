/*
 * Opens the sheets for fee speed, asset and memo, and sends what was chosen to the send bloc. Each
 * sheet is drawn from the bloc's current state, so fee rates that arrive while it is open appear
 * in it. The two lists close their route with the choice, which the waiting method then turns into
 * an event; the memo sheet sends its changes while it is still open.
 */
import type { ReactNode } from 'react';
import type { Asset } from '#/core/assets/asset';
import { SendSheetShell } from '#/design_system/payment/send_sheet_shell';
import { SendMessages } from '#/l10n/send_messages';
import type { Route } from '#/toolkit/navigation/route';
import type { Router } from '#/toolkit/navigation/router';
import { useCloseWith } from '#/toolkit/navigation/use_close_with';
import { showSheet } from '#/toolkit/overlays/show_sheet';
import { useBlocState } from '#/toolkit/use_bloc_state';
import type { SendBloc } from '../send_bloc';
import { SendAssetSelected, SendFeeSpeedChanged, SendMemoChanged } from '../send_event';
import type { FeeSpeed } from '../send_fields';
import type { SendState } from '../send_state';
import { FeeSpeedList } from './dock/fee_speed_list';
import { SendableAssetList } from './dock/sendable_asset_list';
import { MemoEditor } from './memo/memo_editor';

/** What the form leaves to a sheet. */
export interface SendFormSheets {
  readonly chooseFeeSpeed: () => void;
  readonly chooseAsset: () => void;
  readonly writeMemo: () => void;
}

/** They follow the state while they are open, and tell it what the user chose. */
export function sendFormSheets(router: Router, send: SendBloc): SendFormSheets {
  // T is the type of what the sheet is closed with. The build function is called with a new state
  // on each render of the sheet and must not rely on the one from when it was opened.
  const show = <T,>(texts: SheetTexts, build: (state: SendState, route: Route<T>) => ReactNode) =>
    showSheet<T>(
      router,
      (route) => (
        <FormSheet send={send} {...texts}>
          {(state) => build(state, route)}
        </FormSheet>
      ),
      { label: texts.title, transparent: true, maxHeight: 0.72 },
    );
  return {
    async chooseFeeSpeed() {
      const speed = await show<FeeSpeed>(
        { title: SendMessages.networkFee },
        ({ coin, feeRates, feeSpeed }, route) => (
          <FeeSpeedList
            coin={coin}
            rates={feeRates}
            selected={feeSpeed}
            onPick={(speed) => route.close(speed)}
          />
        ),
      );
      // A sheet that was closed without a choice adds no event.
      if (speed) {
        send.add(new SendFeeSpeedChanged({ speed }));
      }
    },
    async chooseAsset() {
      const asset = await show<Asset>({ title: SendMessages.chooseAsset }, (state, route) => (
        <SendableAssetList state={state} onPick={(asset) => route.close(asset)} />
      ));
      // Compares with the asset at the time of closing, not of opening. Picking the one already
      // selected adds nothing.
      if (asset && asset.id !== send.state.asset.id) {
        send.add(new SendAssetSelected({ asset }));
      }
    },
    // Every change goes to the bloc at once, so there is no result to wait for, and closing in any
    // way keeps what was written.
    writeMemo() {
      void show({ title: SendMessages.memoTitle, subtitle: SendMessages.memoSubtitle }, ({ memo }, route) => (
        <MemoEditor
          initialMemo={memo}
          onChanged={(memo) => send.add(new SendMemoChanged({ memo }))}
          onDone={() => route.close()}
        />
      ));
    },
  };
}

interface SheetTexts {
  readonly title: string;
  readonly subtitle?: string;
}

interface FormSheetProps extends SheetTexts {
  readonly send: SendBloc;
  readonly children: (state: SendState) => ReactNode;
}

/**
 * Selects the whole state, so the sheet renders again after each change of it.
 */
function FormSheet({ send, children, ...texts }: FormSheetProps) {
  // Closes the sheet when the bloc is closed, or it would stay open over a payment that no longer
  // exists.
  useCloseWith(send);
  const state = useBlocState(send, (state) => state);
  return <SendSheetShell {...texts}>{children(state)}</SendSheetShell>;
}
