/*
 * Derives the two halves of the dock from the send state and keeps none of its own. The left half
 * is a button only if the fee follows the selected speed, the right one only if there are at least
 * two assets; otherwise they are plain text. What a tap opens is up to the callbacks.
 */
import type { ReactNode } from 'react';
import { nativeAsset } from '#/core/assets/native_asset';
import { networkFeeModel } from '#/core/money/network_fee_model';
import { AssetLogo } from '#/design_system/assets/asset_logo';
import { SendDockPanel } from '#/design_system/payment/send_dock_panel';
import { SendMessages } from '#/l10n/send_messages';
import { sendFeeSpeedLabel, sendFeeText } from '../../send_fee_texts';
import type { SendState } from '../../send_state';
import { arrivalTexts } from './arrival_texts';
import { DockChoice } from './dock_choice';

interface SendDockProps {
  readonly state: SendState;
  readonly onChooseFeeSpeed: () => void;
  readonly onChooseAsset: () => void;
  /** What stands below the two choices. */
  readonly children: ReactNode;
}

/** The foot of the form: what the network takes, what is sent, and below them the keypad. */
export function SendDock({ state, onChooseFeeSpeed, onChooseAsset, children }: SendDockProps) {
  const { asset, coin, feeSpeed, selectableAssets, status, usesSelectedRate } = state;
  // While the form is validated both callbacks are withheld, which disables the buttons but leaves
  // them in place.
  const isBusy = status === 'validating';
  const fee = feeText(state);
  // Needed even where no speed can be chosen. Only for Bitcoin does the speed change the result.
  const arrival = arrivalTexts(coin, feeSpeed);
  return (
    <SendDockPanel
      left={
        <DockChoice
          label={SendMessages.networkFee}
          value={`${fee}, ${arrival.spoken}`}
          title={fee}
          detail={`${SendMessages.networkFee} · ${arrival.short}`}
          hasChoice={usesSelectedRate}
          onTap={isBusy ? undefined : onChooseFeeSpeed}
          viewKey="send_fee"
        />
      }
      right={
        <DockChoice
          label={SendMessages.asset}
          value={asset.ticker}
          picture={<AssetLogo asset={asset} size={32} />}
          title={asset.ticker}
          detail={asset.name}
          hasChoice={selectableAssets.length > 1}
          onTap={isBusy ? undefined : onChooseAsset}
          viewKey="send_asset"
        />
      }
    >
      {children}
    </SendDockPanel>
  );
}

function feeText({ coin, feeAtomic, feeSpeed, usesSelectedRate }: SendState): string {
  // The speed's name stands in for an amount here, so feeAtomic is not read.
  if (usesSelectedRate) {
    return sendFeeSpeedLabel(feeSpeed);
  }
  const model = networkFeeModel(coin);
  switch (model) {
    case 'fixedNative':
      // The fee is counted in the coin's native asset, even when another asset is sent.
      return sendFeeText(feeAtomic, nativeAsset(coin), model);
    case 'computedAtBroadcast':
      return SendMessages.feeSetWhenSent;
    // Any other model gets no figure here, only a text that points to the review.
    default:
      return SendMessages.feeOnReview;
  }
}
