import { nativeAsset } from '#/core/assets/native_asset';
import { amountText } from '#/core/money/amount_text';
import { networkFeeModel } from '#/core/money/network_fee_model';
import type { TransferRequest } from '#/core/payments/transfer_request';
import { FigureWithApprox } from '#/design_system/figures/figure_with_approx';
import { SendInfoCard } from '#/design_system/payment/send_info_card';
import { SendInfoRow } from '#/design_system/payment/send_info_row';
import { SendMessages } from '#/l10n/send_messages';
import { sendFeeApprox, sendFeeSpeedLabel, sendFeeText } from '../send_fee_texts';
import type { SendState } from '../send_state';
import { HashLine } from './hash_line';
import styles from './sent_details_card.module.css';

interface SentDetailsCardProps {
  readonly state: SendState;
  readonly request: TransferRequest;
}

/** What the payment has cost, and how it is found on the chain. */
export function SentDetailsCard({ state, request: { asset, fee } }: SentDetailsCardProps) {
  const { coin, feeSpeed, sendTerms, txHashes, usdPrices, usesSelectedRate } = state;
  const { accountSetup, recipientGets } = sendTerms;
  const native = nativeAsset(coin);
  return (
    <SendInfoCard>
      {recipientGets !== null && (
        <SendInfoRow label={SendMessages.recipientGets} viewKey="send_success_recipient_gets">
          <FigureWithApprox figure={amountText(recipientGets, asset)} />
        </SendInfoRow>
      )}
      <SendInfoRow
        label={SendMessages.networkFee}
        hint={usesSelectedRate ? sendFeeSpeedLabel(feeSpeed) : undefined}
        viewKey="send_success_fee"
      >
        <FigureWithApprox
          figure={sendFeeText(fee, native, networkFeeModel(coin))}
          approx={sendFeeApprox(coin, fee, usdPrices)}
        />
      </SendInfoRow>
      {accountSetup !== null && (
        <SendInfoRow label={SendMessages.accountSetup} viewKey="send_success_account_setup">
          <FigureWithApprox
            figure={amountText(accountSetup, native, { displayDecimals: native.decimals })}
            approx={sendFeeApprox(coin, accountSetup, usdPrices)}
          />
        </SendInfoRow>
      )}
      {txHashes.length > 0 && <Hashes hashes={txHashes} />}
    </SendInfoCard>
  );
}

function Hashes({ hashes }: { hashes: readonly string[] }) {
  const isSplit = hashes.length > 1;
  return (
    <div className={styles.hashes} data-split={isSplit}>
      <dt className={styles.heading}>
        {isSplit ? SendMessages.txHashes : SendMessages.txHash}
        {isSplit && <p className={styles.note}>{SendMessages.sendTxSplitNote(hashes.length)}</p>}
      </dt>
      {hashes.map((hash) => (
        <dd key={hash} className={styles.hash}>
          <HashLine hash={hash} />
        </dd>
      ))}
    </div>
  );
}
