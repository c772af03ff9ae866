/*
 * Lists what is known of a payment once it has an order: the amount, the payee, the cost and the
 * id for support. Values come from the order where the bridge reports them and from the state for
 * what this wallet remembers, and a row is left out when its value is missing. The payee and the
 * id sit in rows that are buttons, one unfolding the address and the other copying the id. A link
 * to the payout follows below the card once the payment has succeeded.
 */
import { type ReactNode, useState } from 'react';
import { CoinType } from '#/core/coins/coin_type';
import { privatePayAmountText } from '#/core/private_pay/private_pay_texts';
import { openLink } from '#/core/sharing/open_link';
import { errorType } from '#/core/utils/error_type';
import { AppLogger } from '#/core/utils/logger';
import { AddressLine } from '#/design_system/address/address_line';
import { FullAddress } from '#/design_system/address/full_address';
import { GlassButton } from '#/design_system/controls/glass_button';
import { useCopy } from '#/design_system/controls/use_copy';
import { CheckIcon, CopyIcon, NetworkIcon } from '#/design_system/icons/icons';
import { SendInfoCard } from '#/design_system/payment/send_info_card';
import { SendInfoRow } from '#/design_system/payment/send_info_row';
import { TindralDollarBridge } from '#/features/swap/domain/bridge/tindral_dollar_bridge';
import type { ProviderOrder } from '#/features/swap/domain/orders/provider_order';
import { swapOrderLink } from '#/features/swap/presentation/deposit/swap_order_link';
import { PrivatePayMessages } from '#/l10n/private_pay_messages';
import { SendMessages } from '#/l10n/send_messages';
import type { PrivatePayPayout } from '../../domain/private_pay_payout';
import type { PrivatePayTarget } from '../../domain/private_pay_resolution';
import type { PrivatePayState } from '../private_pay_state';
import { privatePayNetworkFeeText, privatePayTdusdText } from '../private_pay_texts';
import styles from './payment_details.module.css';

interface PaymentDetailsProps {
  readonly state: PrivatePayState;
  readonly payout: PrivatePayPayout;
  readonly order: ProviderOrder;
}

/** What was paid, to whom, and by which name support finds it. */
export function PaymentDetails({ state, payout, order }: PaymentDetailsProps) {
  // The target and the cost are null when the state doesn't hold them, so the rows below have to
  // do without either.
  const { isPaid, paidCost, target } = state;
  const { amountTo } = order;
  const payee = payeeOf(order, target);
  // The order's id is a composite one, and the route's part of it is what the user sees and
  // copies. An empty part leaves the row out.
  const { routeId } = TindralDollarBridge.decodeOrderId(order.id);
  // Before success there is no payout to look at, so the link isn't even asked for. It can still
  // be null afterwards, and then the button is missing.
  const link = isPaid ? swapOrderLink(order, payout.asset) : null;
  return (
    <div className={styles.details} data-key="private_pay_details">
      <SendInfoCard>
        {amountTo !== null && (
          <SendInfoRow label={PrivatePayMessages.amount} isEmphasized viewKey="private_pay_status_amount">
            <bdi>{privatePayAmountText(payout.asset, amountTo)}</bdi>
          </SendInfoRow>
        )}
        {payee && <PayeeRow address={payee} />}
        {paidCost !== null && (
          <SendInfoRow label={PrivatePayMessages.youPaid} viewKey="private_pay_status_paid">
            <bdi>{privatePayTdusdText(paidCost)}</bdi>
            <bdi className={styles.fee}>{SendMessages.sendReviewTotalPlus(privatePayNetworkFeeText())}</bdi>
          </SendInfoRow>
        )}
        {routeId !== '' && <PaymentIdRow paymentId={routeId} />}
      </SendInfoCard>
      {link && (
        <GlassButton
          label={PrivatePayMessages.viewPayout}
          variant="secondary"
          icon={<NetworkIcon size={20} />}
          expand
          viewKey="private_pay_view_payout"
          onPressed={() => void openPage(link)}
        />
      )}
    </div>
  );
}

/** The bridge writes addresses on Ethereum in its own way. People compare them with what they have confirmed. */
function payeeOf({ payoutAddress }: ProviderOrder, target: PrivatePayTarget | null): string | null {
  const told = payoutAddress.trim();
  // Letter case in an Ethereum address is just a checksum, so 0xAB… and 0xab… are the same
  // account. Other networks aren't folded like this, since case can be part of the address there,
  // as in Base58.
  const isMeant =
    target?.network === CoinType.ethereum && told.toLowerCase() === target.address.toLowerCase();
  // An empty answer or the same account gives the address the user confirmed, in its own spelling.
  // A different one is shown as the bridge tells it, so that a mismatch stays visible. Null
  // remains when the bridge names no address and there is no target either.
  return told === '' || isMeant ? (target?.address ?? null) : told;
}

function PayeeRow({ address }: { address: string }) {
  // Starts shortened. The choice belongs to this row alone and is lost when the row goes away.
  const [isFull, setIsFull] = useState(false);
  return (
    <ButtonRow
      label={PrivatePayMessages.to}
      hint={isFull ? SendMessages.hideFullAddress : SendMessages.showFullAddress}
      isExpanded={isFull}
      viewKey="private_pay_status_to"
      onTap={() => setIsFull(!isFull)}
    >
      {isFull ? (
        <FullAddress address={address} accentColor="#fff" className={styles.address} />
      ) : (
        <AddressLine address={address} emphasisChars={6} className={styles.address} />
      )}
    </ButtonRow>
  );
}

/**
 * Copies the whole id although the line may show it shortened. The pressed button is handed to the
 * copy helper, and the icon is a check for as long as that reports the text as copied.
 */
function PaymentIdRow({ paymentId }: { paymentId: string }) {
  const { copy, isCopied } = useCopy();
  return (
    <ButtonRow
      label={PrivatePayMessages.paymentId}
      hint={SendMessages.copy}
      viewKey="private_pay_status_payment_id"
      onTap={(button) => void copy(button, paymentId, PrivatePayMessages.copied)}
    >
      <AddressLine address={paymentId} emphasisChars={0} className={styles.address} />
      {isCopied ? <CheckIcon size={16} /> : <CopyIcon size={16} />}
    </ButtonRow>
  );
}

interface ButtonRowProps {
  readonly label: string;
  /** What a tap does, for those who hear it. */
  readonly hint: string;
  /**
   * Left out for buttons that unfold nothing: React then omits aria-expanded, and a screen reader
   * doesn't announce a state that isn't there.
   */
  readonly isExpanded?: boolean;
  readonly viewKey: string;
  /**
   * Gets the button itself, taken from currentTarget, because a click can land on the icon or text
   * inside it.
   */
  readonly onTap: (button: HTMLButtonElement) => void;
  readonly children: ReactNode;
}

/** Its value is a button. */
function ButtonRow({ label, hint, isExpanded, viewKey, onTap, children }: ButtonRowProps) {
  return (
    <SendInfoRow label={label}>
      <button
        type="button"
        className={styles.button}
        aria-description={hint}
        aria-expanded={isExpanded}
        data-key={viewKey}
        onClick={({ currentTarget }) => onTap(currentTarget)}
      >
        {children}
      </button>
    </SendInfoRow>
  );
}

/**
 * A link that can't be opened does no harm to the payment, so the user isn't told. The log gets
 * the type of the error without its message or the link, which could tell which payment it was.
 */
async function openPage(link: string): Promise<void> {
  await openLink(link, (error) =>
    AppLogger.w(`Could not open the payout explorer (ignored): ${errorType(error)}`),
  );
}
