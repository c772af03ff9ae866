/*
 * Shows the contents of the form's sheets side by side for one coin, without opening them as
 * sheets. The asset and fee lists share one sample state, so a choice in either is shown at once;
 * the memo editor starts empty and its changes go nowhere.
 */
import { useState } from 'react';
import type { GalleryPageProps } from '#/design_system/gallery/gallery';
import { Sample, Samples } from '#/design_system/gallery/samples';
import { SendSheetShell } from '#/design_system/payment/send_sheet_shell';
import { SendMessages } from '#/l10n/send_messages';
import { sampleSendForm } from '../../testing/sample_send_state';
import { FeeSpeedList } from './dock/fee_speed_list';
import { SendableAssetList } from './dock/sendable_asset_list';
import { MemoEditor } from './memo/memo_editor';

const nothing = () => {};
/**
 * Lets a sheet reach 20 pixels past the sample on both sides.
 */
const edges = { margin: '0 -20px' };

export default function SendFormSheets({ coin }: GalleryPageProps) {
  // The function runs on the first render only, so choices are kept when the page renders again.
  const [state, setState] = useState(() => sampleSendForm(coin));
  // The two flags leave out samples that the coin has no use for. Fees appear twice, with the
  // rates and with null in their place.
  const { feeRates, feeSpeed, usesMemoField, usesSelectedRate } = state;
  return (
    <Samples>
      <Sample title="Assets">
        <div style={edges}>
          <SendSheetShell title={SendMessages.chooseAsset}>
            <SendableAssetList state={state} onPick={(asset) => setState(state.copyWith({ asset }))} />
          </SendSheetShell>
        </div>
      </Sample>
      {usesSelectedRate &&
        [feeRates, null].map((rates) => (
          <Sample key={`${rates}`} title={rates ? 'Fee' : 'Fee, before its rates are known'}>
            <div style={edges}>
              <SendSheetShell title={SendMessages.networkFee}>
                <FeeSpeedList
                  coin={coin}
                  rates={rates}
                  selected={feeSpeed}
                  onPick={(feeSpeed) => setState(state.copyWith({ feeSpeed }))}
                />
              </SendSheetShell>
            </div>
          </Sample>
        ))}
      {usesMemoField && (
        <Sample title="Message">
          <div style={edges}>
            <SendSheetShell title={SendMessages.memoTitle} subtitle={SendMessages.memoSubtitle}>
              <MemoEditor initialMemo="" onChanged={nothing} onDone={nothing} />
            </SendSheetShell>
          </div>
        </Sample>
      )}
    </Samples>
  );
}
