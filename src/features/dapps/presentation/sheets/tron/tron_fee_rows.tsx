/*
 * Renders the cost part of a Tron transaction sheet: the network fee, then a maximum fee and a
 * total where they tell something more. The quote is taken as it comes, and only the TRX spent
 * beside the fee are added to it.
 */
import type { TronFeeQuote } from '#/core/wallet/tron/tron_fee_quote';
import { SendInfoRow } from '#/design_system/payment/send_info_row';
import { AccountDappMessages } from '#/l10n/account_dapp_messages';
import { DappMessages } from '#/l10n/dapp_messages';
import { SendMessages } from '#/l10n/send_messages';
import { TronDappMessages } from '#/l10n/tron_dapp_messages';
import { formatEthAmount } from '../format_eth_amount';
import styles from './tron_fee_rows.module.css';
import { TrxAmount } from './trx_amount';

interface TronFeeRowsProps {
  readonly quote: TronFeeQuote;
  /** The TRX that leave the wallet beside the fee. */
  readonly spentSun: bigint;
}

export function TronFeeRows({ quote, spentSun }: TronFeeRowsProps) {
  // The activation fee is already part of `totalSun`, so it's told in a note and not added again.
  const { activationFeeSun, ceilingSun, isFree, totalSun } = quote;
  // With 1,500,000 sun spent, a fee of 6,400,000 and a ceiling of 100,000,000, the total says 7.9
  // TRX: the ceiling stays out of it.
  return (
    <>
      <SendInfoRow label={DappMessages.networkFee} viewKey="tron_tx_fee">
        {isFree ? SendMessages.feeFree : <TrxAmount sun={totalSun} />}
        {activationFeeSun > 0n && (
          <small className={styles.note} data-key="tron_tx_activation">
            {TronDappMessages.xBrowserTronTxActivationNote(
              formatEthAmount(activationFeeSun, 6, { symbol: 'TRX' }),
            )}
          </small>
        )}
      </SendInfoRow>
      {ceilingSun !== null && ceilingSun > totalSun && (
        <SendInfoRow label={AccountDappMessages.maxFee} viewKey="tron_tx_max_fee">
          <TrxAmount sun={ceilingSun} />
        </SendInfoRow>
      )}
      {spentSun > 0n && (
        <SendInfoRow label={AccountDappMessages.total} isEmphasized viewKey="tron_tx_total">
          <TrxAmount sun={spentSun + totalSun} />
        </SendInfoRow>
      )}
    </>
  );
}
