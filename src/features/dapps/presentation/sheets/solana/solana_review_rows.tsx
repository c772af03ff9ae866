import { shortenEthAddress } from '#/core/dapps/shorten_address';
import { SendInfoRow } from '#/design_system/payment/send_info_row';
import { AccountDappMessages } from '#/l10n/account_dapp_messages';
import { DappMessages } from '#/l10n/dapp_messages';
import { SolanaDappMessages } from '#/l10n/solana_dapp_messages';
import type {
  SolanaApproval,
  SolanaAssetChange,
  SolanaTransactionReview,
} from '../../../solana/review/solana_transaction_review';
import { AddressRow } from '../address_row';
import { AllowanceRows, AllowanceWarning, type ShownAllowance } from '../allowance_rows';
import { DappNote } from '../dapp_note';
import { DappWarning } from '../dapp_warning';
import { SecondLine } from '../second_line';
import { ShortAddress } from '../short_address';
import { StrangerRow } from '../stranger_row';
import { TokenAmount } from '../token_amount';
import { SolAmount } from './sol_amount';
import { solanaTickerOf } from './solana_ticker_of';

interface ReviewProps {
  readonly review: SolanaTransactionReview;
  /** Which of the transactions it is. */
  readonly place: number;
}

/** What leaves the wallet, what comes, and who may take from it later. */
export function SolanaReviewRows({ place, review }: ReviewProps) {
  const { accountSetup, approvals, memos, receives, sends, upgrades } = review;
  return (
    <>
      {sends.map((change, index) => (
        <ChangeRow
          key={idOf(change)}
          label={DappMessages.send}
          change={change}
          viewKey={`solana_tx_send_${place}_${index}`}
        />
      ))}
      {receives.map((change, index) => (
        <ChangeRow
          key={idOf(change)}
          label={DappMessages.receive}
          change={change}
          viewKey={`solana_tx_receive_${place}_${index}`}
        />
      ))}
      {approvals.map((approval, index) => (
        <AllowanceRows
          // biome-ignore lint/suspicious/noArrayIndexKey: they never change, and one can come twice
          key={index}
          allowance={allowanceOf(approval)}
          viewKey={`solana_tx_allowance_${place}_${index}`}
        />
      ))}
      {upgrades.map((program) => (
        <AddressRow
          key={program}
          label={SolanaDappMessages.newCodeFor}
          address={program}
          viewKey={`solana_tx_upgrade_${place}`}
        />
      ))}
      {accountSetup > 0n && (
        <SendInfoRow label={SolanaDappMessages.accountSetup} viewKey={`solana_tx_setup_${place}`}>
          <SolAmount lamports={accountSetup} />
        </SendInfoRow>
      )}
      {memos.map((memo, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: they never change, and one can come twice
        <StrangerRow key={index} label={SolanaDappMessages.memo} value={memo} />
      ))}
    </>
  );
}

interface ReviewNotesProps extends ReviewProps {
  readonly host: string;
  /** Than the trial shows. */
  readonly mayCostMore: boolean;
}

/** What is read before the rows. */
export function SolanaReviewNotes({ host, mayCostMore, place, review }: ReviewNotesProps) {
  return (
    <>
      {review.approvals.map((approval, index) => (
        <AllowanceWarning
          // biome-ignore lint/suspicious/noArrayIndexKey: they never change, and one can come twice
          key={index}
          allowance={allowanceOf(approval)}
          host={host}
          viewKey={`solana_tx_unlimited_warning_${place}_${index}`}
        />
      ))}
      {review.upgrades.length > 0 && (
        <DappWarning
          kind="danger"
          text={SolanaDappMessages.upgrade}
          viewKey={`solana_tx_upgrade_warning_${place}`}
        />
      )}
      {!hasChanges(review) && !mayCostMore && (
        <DappNote text={SolanaDappMessages.noChanges} viewKey={`solana_tx_no_changes_${place}`} />
      )}
      {review.usesUnknownProgram && (
        <DappWarning kind="note" text={SolanaDappMessages.unseen} viewKey={`solana_tx_unseen_${place}`} />
      )}
    </>
  );
}

/** Besides its fee, and what others read in it. */
export function hasChanges({
  accountSetup,
  approvals,
  receives,
  sends,
  upgrades,
}: SolanaTransactionReview): boolean {
  return accountSetup > 0n || [sends, receives, approvals, upgrades].some(({ length }) => length > 0);
}

interface ChangeRowProps {
  readonly label: string;
  readonly change: SolanaAssetChange;
  readonly viewKey: string;
}

function ChangeRow({ change, label, viewKey }: ChangeRowProps) {
  const { amount, decimals, mint } = change;
  const ticker = solanaTickerOf(change);
  return (
    <SendInfoRow label={label} isEmphasized viewKey={viewKey}>
      {mint === null ? (
        <SolAmount lamports={amount} />
      ) : (
        <TokenAmount amount={amount} decimals={decimals} ticker={ticker} />
      )}
      {mint !== null && ticker === null && (
        <SecondLine>
          {`${AccountDappMessages.unknownToken} `}
          <ShortAddress address={mint} shorten={shortenEthAddress} />
        </SecondLine>
      )}
    </SendInfoRow>
  );
}

function idOf({ mint }: SolanaAssetChange): string {
  return mint ?? '';
}

function allowanceOf(approval: SolanaApproval): ShownAllowance {
  const { amount, decimals, delegate, mint, unlimited } = approval;
  return {
    spender: delegate,
    amount,
    isUnlimited: unlimited,
    ticker: solanaTickerOf(approval),
    tokenId: mint,
    decimals,
  };
}
