/*
 * Draws the head of a transaction: an icon, a title and one or two amounts. One function picks the
 * kind, the icon and the title together, so the three agree, and the kind reaches the stylesheet
 * as a data attribute. A swap shows two amounts, first what was given and then the transfer
 * itself.
 */
import type { PrivatePayActivity } from '#/core/private_pay/private_pay_activity';
import type { WalletTransfer } from '#/core/wallet/wallet_transfer';
import type { Icon } from '#/design_system/icons/create_icon';
import {
  ArrowDownLeftIcon,
  ArrowUpRightIcon,
  ShieldCheckIcon,
  SwapHorizontalIcon,
} from '#/design_system/icons/icons';
import { AmountLine } from '#/features/history/presentation/amount_line';
import { feeOnlyIcon } from '#/features/history/presentation/fee_only_icon';
import { shownAmount } from '#/features/history/presentation/shown_amount';
import { transferTitle } from '#/features/history/presentation/transfer_labels';
import { HistoryMessages } from '#/l10n/history_messages';
import styles from './transaction_hero.module.css';

interface TransactionHeroProps {
  readonly transfer: WalletTransfer;
  /** Of a swap, what was given for it. */
  readonly sold: WalletTransfer | null;
  readonly privatePay: PrivatePayActivity | null;
}

/** What happened and how much it moved. */
export function TransactionHero({ transfer, sold, privatePay }: TransactionHeroProps) {
  const { incoming } = transfer;
  const [kind, HeroIcon, title] = describe(transfer, sold, privatePay);
  return (
    <header className={styles.hero}>
      <span className={styles.icon} data-kind={kind}>
        <HeroIcon size={28} />
      </span>
      <h2 className={styles.title}>{title}</h2>
      {sold && <AmountLine {...shownAmount(sold)} incoming={false} className={styles.amount} />}
      <AmountLine {...shownAmount(transfer)} incoming={incoming} className={styles.amount} />
    </header>
  );
}

type HeroKind = 'incoming' | 'outgoing' | 'private';

/**
 * The order of the checks decides: a swap wins over private pay, and both win over the direction
 * of the transfer.
 */
function describe(
  transfer: WalletTransfer,
  sold: WalletTransfer | null,
  privatePay: PrivatePayActivity | null,
): [HeroKind, Icon, title: string] {
  const { incoming, isFeeOnly, purpose } = transfer;
  if (sold) {
    // A swap counts as incoming, whatever transfer.incoming says.
    return ['incoming', SwapHorizontalIcon, HistoryMessages.swapped];
  }
  if (privatePay) {
    return ['private', ShieldCheckIcon, HistoryMessages.privatePay];
  }
  // A fee-only transfer without a purpose keeps its arrow, while 'stake' and 'failed' get an icon
  // of their own even if more than a fee moved. Outgoing, fee-only and purpose null thus gives
  // ArrowUpRightIcon.
  const hasOwnIcon = (isFeeOnly && purpose !== null) || purpose === 'stake' || purpose === 'failed';
  const arrow = incoming ? ArrowDownLeftIcon : ArrowUpRightIcon;
  return [
    incoming ? 'incoming' : 'outgoing',
    hasOwnIcon ? feeOnlyIcon(purpose) : arrow,
    transferTitle(transfer),
  ];
}
