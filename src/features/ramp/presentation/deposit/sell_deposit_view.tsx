/*
 * Shows the payment that ends a sale for a last look: amount, network fee, the full address and a
 * button that sends it. It keeps no state of its own; the draft, the sending flag and the last
 * failure come in as props, and a press goes out through `onConfirm`. The note below the card
 * depends on `isAddressCompared`: a plain line if the page named the same address, an amber
 * warning if not. A failure adds a note above the button and leaves the button in place, so the
 * user can try again.
 */
import type { CoinType } from '#/core/coins/coin_type';
import type { Failure } from '#/core/error/failures';
import { amountText } from '#/core/money/amount_text';
import { FullAddress } from '#/design_system/address/full_address';
import { FigureWithApprox } from '#/design_system/figures/figure_with_approx';
import { WarningIcon } from '#/design_system/icons/icons';
import { SendCtaBar } from '#/design_system/payment/send_cta_bar';
import { SendDockPanel } from '#/design_system/payment/send_dock_panel';
import { SendInfoCard } from '#/design_system/payment/send_info_card';
import { SendInfoRow } from '#/design_system/payment/send_info_row';
import { SendSheetShell } from '#/design_system/payment/send_sheet_shell';
import { AmberNote } from '#/features/swap/presentation/deposit/amber_note';
import { SwapFailureNote } from '#/features/swap/presentation/failures/swap_failure_note';
import { RampMessages } from '#/l10n/ramp_messages';
import { SendMessages } from '#/l10n/send_messages';
import type { SellDepositDraft } from '../../domain/sell/sell_deposit_draft';
import { rampFailureMessage } from '../texts/ramp_failure_message';
import { rampCrypto } from '../texts/ramp_money';
import styles from './sell_deposit_view.module.css';

interface SellDepositViewProps {
  readonly draft: SellDepositDraft;
  readonly coin: CoinType;
  /**
   * While true, the button gets no handler, so a second press can't send the coins again.
   */
  readonly isSending: boolean;
  /** Why the last try didn't succeed. */
  readonly failure: Failure | null;
  /**
   * Takes no arguments: the parent must send the very draft that it passed in, as that is what the
   * user has read.
   */
  readonly onConfirm: () => void;
}

/** The payment that ends a sale, before it leaves. */
export function SellDepositView({ draft, coin, isSending, failure, onConfirm }: SellDepositViewProps) {
  // `fee` is null when the wallet builds the transaction only on sending, and then a text stands
  // in for the figure. It is counted in `feeAsset`, the coin's native asset, which can differ from
  // the asset sold, so the two can't be added up.
  const { asset, deposit, fee, feeAsset, pending } = draft;
  // Zero stands for "no ceiling known", which hides the "up to" line, as that needs a ceiling
  // above the fee. With a fee of 1000, a ceiling of 1500 is shown, but one of 1000 is not.
  const feeCeiling = pending?.feeCeiling ?? 0n;
  // One text for the card, the button's label and the button's key, so the amount that is read is
  // also the amount on the button.
  const amount = rampCrypto(deposit.amount, asset.ticker);
  return (
    <SendSheetShell
      title={RampMessages.sendToMoonPay}
      subtitle={RampMessages.xRampDepositSubtitle(asset.ticker)}
    >
      <SendInfoCard>
        <SendInfoRow label={RampMessages.amount} isEmphasized viewKey="ramp_deposit_amount">
          <FigureWithApprox figure={amount} />
        </SendInfoRow>
        <SendInfoRow label={RampMessages.networkFee}>
          {fee === null ? RampMessages.setByNetwork : <FigureWithApprox figure={amountText(fee, feeAsset)} />}
          {fee !== null && feeCeiling > fee && (
            <bdi className={styles.ceiling}>{SendMessages.sendFeeUpTo(amountText(feeCeiling, feeAsset))}</bdi>
          )}
        </SendInfoRow>
        <div className={styles.payee}>
          <dt className={styles.label}>{RampMessages.moonPayAddress}</dt>
          <dd className={styles.address}>
            <FullAddress
              address={deposit.address}
              accentColor="#fff"
              accentWeight={700}
              // Large enough to be compared with an email.
              smallestSize={14}
              selectable
              viewKey="ramp_deposit_address"
            />
          </dd>
        </div>
      </SendInfoCard>
      <div className={styles.note}>
        {deposit.isAddressCompared ? (
          <p className={styles.agreed} data-key="ramp_deposit_note">
            {RampMessages.depositCompared}
          </p>
        ) : (
          <AmberNote icon={WarningIcon} viewKey="ramp_deposit_note">
            {RampMessages.depositNotCompared}
          </AmberNote>
        )}
      </div>
      {failure && (
        <div className={styles.note}>
          <SwapFailureNote text={rampFailureMessage(failure, coin)} viewKey="ramp_deposit_failure" />
        </div>
      )}
      <SendCtaBar
        // Another payee or amount brings a new button, which rests until both can have been read.
        key={`${deposit.address} ${amount}`}
        label={RampMessages.send(amount)}
        busy={isSending}
        onPressed={isSending ? undefined : onConfirm}
        backdrop={SendDockPanel.surface}
        padding="20px 0 0"
        viewKey="ramp_deposit_send"
      />
    </SendSheetShell>
  );
}
