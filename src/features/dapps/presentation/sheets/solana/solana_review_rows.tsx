/*
 * Turns the reviews of Solana transactions into rows and warnings. SolanaReviewRows draws one
 * transaction, costs first, while SolanaWarnings looks through the whole list so that general
 * warnings come once. Both read approvals through allowanceOf, so a row and its warning tell the
 * same. The ticker from solanaTickerOf decides what stands on top and which amounts get their
 * mint's address beneath. The helpers for sorting and for blind or empty reviews work on the
 * review alone and hold no state.
 */
import { Fragment } from 'react';
import { shortenEthAddress } from '#/core/address/shorten_address';
import { verifiedAssets } from '#/core/assets/verified_assets';
import { SendInfoRow } from '#/design_system/payment/send_info_row';
import { AccountDappMessages } from '#/l10n/account_dapp_messages';
import { DappMessages } from '#/l10n/dapp_messages';
import { SolanaDappMessages } from '#/l10n/solana_dapp_messages';
import type { DappRequester } from '../../../frame/dapp_approval_request';
import type {
  SolanaApproval,
  SolanaAssetChange,
  SolanaTransactionReview,
} from '../../../solana/review/solana_transaction_review';
import { AddressRow } from '../address_row';
import { AllowanceRows, AllowanceWarnings, type ShownAllowance } from '../allowance_rows';
import { DappWarning } from '../dapp_warning';
import { ForeignMessageWarning } from '../foreign_sign_in_warning';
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

/**
 * What leaves the wallet, who may take from it later, and what comes. Anybody can fill a wallet with worthless tokens, or give
 * them to it in the same transaction, and have what costs something stand below them.
 */
export function SolanaReviewRows({ place, review }: ReviewProps) {
  // What is in taken gets no row of its own. It only counts below, where it is decided whether one
  // payee gets everything.
  const { accountSetup, approvals, endings, memos, payees, receives, sends, taken, unstaked, upgrades } =
    review;
  // Sends and allowances come into one list with their rows already made, so that they can be
  // sorted together further down. An unknown send, a known send and a known allowance thus end as
  // known send, known allowance, unknown send. The numbers in the keys are given before that last
  // sorting and count each kind by itself.
  const costs = [
    ...knownFirst(sends).map((change, index) => withSendRow(change, `solana_tx_send_${place}_${index}`)),
    ...knownFirst(largestFirst(approvals)).map((approval, index) => ({
      ...approval,
      row: (
        <AllowanceRows
          // biome-ignore lint/suspicious/noArrayIndexKey: they never change, and one can come twice
          key={`allowance ${index}`}
          allowance={allowanceOf(approval)}
          viewKey={`solana_tx_allowance_${place}_${index}`}
        />
      ),
    })),
  ];
  // Either may be undefined, as the lists can be empty. Three lists with two entries in all, and a
  // payee equal to a send, leave just one of each: with two sends there is no payee, and its
  // missing amount matches nothing. A send of 250_000_000n to one payee of 250_000_000n is whole,
  // so the amount isn't repeated under the address. One more entry in taken makes three, and it is
  // shown.
  const [[sent], [payee]] = [sends, payees];
  /** All that goes, and to one alone. Somebody else can get most of it otherwise, such as the deposits of many accounts. */
  const isWhole =
    payees.length + taken.length + sends.length === 2 &&
    payee?.mint === sent?.mint &&
    payee?.amount === sent?.amount;
  return (
    <>
      {knownFirst(costs).map(({ row }) => row)}
      {knownFirst(payees).map((payee, index) => (
        <Fragment key={`${payee.address} ${payee.mint}`}>
          <AddressRow
            label={DappMessages.to}
            address={payee.address}
            viewKey={`solana_tx_to_${place}_${index}`}
          />
          {!isWhole && (
            <SendInfoRow label={DappMessages.amount} viewKey={`solana_tx_to_${place}_${index}_amount`}>
              <ChangeAmount change={payee} />
            </SendInfoRow>
          )}
        </Fragment>
      ))}
      {receives.map((change, index) => (
        <ChangeRow
          key={idOf(change)}
          label={DappMessages.receive}
          change={change}
          viewKey={`solana_tx_receive_${place}_${index}`}
        />
      ))}
      {unstaked > 0n && (
        <SendInfoRow label={SolanaDappMessages.unstaked} isEmphasized viewKey={`solana_tx_unstaked_${place}`}>
          <SolAmount lamports={unstaked} />
        </SendInfoRow>
      )}
      {upgrades.map((program) => (
        <AddressRow
          key={program}
          label={SolanaDappMessages.newCodeFor}
          address={program}
          viewKey={`solana_tx_upgrade_${place}`}
        />
      ))}
      {endings.map(({ address, kind }) => (
        <AddressRow
          key={`${kind} ${address}`}
          label={SolanaDappMessages.endingOf[kind]}
          address={address}
          viewKey={`solana_tx_ending_${place}`}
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

interface WarningsProps {
  /**
   * The position in this list becomes the first number in the view keys, which keeps those of two
   * transactions apart.
   */
  readonly reviews: readonly SolanaTransactionReview[];
  readonly requester: DappRequester;
}

/** What is read before all else, whichever of the transactions it is about. Each is said once. */
export function SolanaWarnings({ requester, reviews }: WarningsProps) {
  // Warnings on memos and allowances are made one by one, the others by asking whether some review
  // calls for them: two transactions with three upgrades give one warning. The numbers of
  // allowance warnings follow the review's own order, while the rows count after sorting, so an
  // unlimited allowance of an unknown token can be warning 0 and a later row. A review that
  // isBlind doesn't bring the note on unseen programs, though another in the list still may.
  return (
    <>
      {/* People with a hardware wallet sign in by a memo. */}
      {reviews.flatMap(({ memos }, place) =>
        memos.map((memo, index) => (
          <ForeignMessageWarning
            // biome-ignore lint/suspicious/noArrayIndexKey: they never change, and one can come twice
            key={`${place} ${index}`}
            message={{ text: memo, isHex: false }}
            host={requester.host}
            viewKey={`solana_tx_domain_mismatch_${place}_${index}`}
          />
        )),
      )}
      <AllowanceWarnings
        allowances={reviews.flatMap(({ approvals }, place) =>
          approvals.map((approval, index) => ({
            allowance: allowanceOf(approval),
            viewKey: `solana_tx_unlimited_warning_${place}_${index}`,
          })),
        )}
        requester={requester}
      />
      {reviews.some(({ upgrades }) => upgrades.length > 0) && (
        <DappWarning kind="danger" text={SolanaDappMessages.upgrade} viewKey="solana_tx_upgrade_warning" />
      )}
      {(['closed', 'givenUp'] as const).map(
        (kind) =>
          reviews.some(({ endings }) => endings.some((ending) => ending.kind === kind)) && (
            <DappWarning
              key={kind}
              kind="danger"
              text={SolanaDappMessages.endings[kind]}
              viewKey={`solana_tx_ending_warning_${kind}`}
            />
          ),
      )}
      {reviews.some(({ movesStake }) => movesStake) && (
        <DappWarning kind="note" text={SolanaDappMessages.movesStake} viewKey="solana_tx_moves_stake" />
      )}
      {reviews.some(({ mayBringLess }) => mayBringLess) && (
        <DappWarning kind="note" text={SolanaDappMessages.mayBringLess} viewKey="solana_tx_may_bring_less" />
      )}
      {reviews.some((review) => review.usesUnknownProgram && !isBlind(review)) && (
        <DappWarning kind="note" text={SolanaDappMessages.unseen} viewKey="solana_tx_unseen" />
      )}
    </>
  );
}

/** Neither its own instructions nor a trial tell what it takes. Pages can see to that. */
export function isBlind({ isUntried, usesUnknownProgram }: SolanaTransactionReview): boolean {
  // It takes both. A trial shows what an unknown program does, and without a trial the
  // instructions of known programs can still be read.
  return isUntried && usesUnknownProgram;
}

/**
 * Keeps the fields of the change beside its row, since knownFirst needs asset and mint when it
 * sorts the finished rows.
 */
export function withSendRow(change: SolanaAssetChange, viewKey: string) {
  const row = (
    <ChangeRow key={`send ${change.mint}`} label={DappMessages.send} change={change} viewKey={viewKey} />
  );
  return { ...change, row };
}

/** Those first that the wallet can name. */
export function knownFirst<Change extends Pick<SolanaAssetChange, 'asset' | 'mint'>>(
  changes: readonly Change[],
): readonly Change[] {
  // A change without a mint is SOL, as in ChangeAmount, and needs no ticker to be known.
  const isKnown = (change: Change) => change.mint === null || solanaTickerOf(change) !== null;
  // Two passes keep the order within both groups: unknown A, known B, unknown C become B, A, C.
  // This is why largestFirst has to run before and not after.
  return [...changes.filter(isKnown), ...changes.filter((change) => !isKnown(change))];
}

export function largestFirst<Change extends { readonly amount: bigint }>(
  changes: readonly Change[],
): readonly Change[] {
  // Amounts are bigint, and a sort can't take their difference as its answer, hence 1 or -1. They
  // are compared in smallest units, whatever the decimals: 5_000_000n comes before 17n. The list
  // passed in stays as it was.
  return changes.toSorted((one, other) => (one.amount < other.amount ? 1 : -1));
}

/** Besides its fee, and what others read in it. */
export function hasChanges({
  accountSetup,
  approvals,
  endings,
  receives,
  sends,
  unstaked,
  upgrades,
}: SolanaTransactionReview): boolean {
  // Flags and counts such as movesStake or roomForOthers don't make a change here: a review with
  // room for 12 others and nothing else gives false.
  return (
    accountSetup + unstaked > 0n ||
    [sends, receives, approvals, upgrades, endings].some(({ length }) => length > 0)
  );
}

interface ChangeRowProps {
  readonly label: string;
  readonly change: SolanaAssetChange;
  readonly viewKey: string;
}

/**
 * Serves both directions: the label alone tells whether the amount leaves or comes.
 */
export function ChangeRow({ change, label, viewKey }: ChangeRowProps) {
  return (
    <SendInfoRow label={label} isEmphasized viewKey={viewKey}>
      <ChangeAmount change={change} />
    </SendInfoRow>
  );
}

function ChangeAmount({ change }: Pick<ChangeRowProps, 'change'>) {
  const { amount, asset, decimals, mint } = change;
  const ticker = solanaTickerOf(change);
  // SOL has to be dealt with first. It has no mint, and the address in the second line below needs
  // one.
  if (mint === null) {
    return <SolAmount lamports={amount} />;
  }
  // People add tokens because a site asks them to, and whoever makes one calls it as they like.
  const isAdded = asset !== null && !verifiedAssets.some(({ id }) => id === asset.id);
  // A verified asset shows its amount alone. An added one keeps its ticker but gets the unverified
  // label and its mint; a token without an asset gets the unknown label and its mint.
  return (
    <>
      <TokenAmount amount={amount} decimals={decimals} ticker={ticker} />
      {(ticker === null || isAdded) && (
        <SecondLine>
          {`${isAdded ? DappMessages.unverifiedAsset : AccountDappMessages.unknownToken} `}
          <ShortAddress address={mint} shorten={shortenEthAddress} />
        </SecondLine>
      )}
    </>
  );
}

/**
 * React wants a string as key, and SOL has no mint to give one. As nothing but the mint goes into
 * it, a mint may come only once among the receives.
 */
function idOf({ mint }: SolanaAssetChange): string {
  return mint ?? '';
}

function allowanceOf(approval: SolanaApproval): ShownAllowance {
  const { amount, asset, decimals, delegate, held, mint, unlimited } = approval;
  // Whether it is unlimited is taken from the review and not worked out from the amount. What the
  // wallet holds goes along only if there is no asset; otherwise the asset's id does.
  return {
    spender: delegate,
    amount,
    isUnlimited: unlimited,
    held: asset ? null : held,
    ticker: solanaTickerOf(approval),
    tokenId: mint,
    assetId: asset?.id ?? null,
    decimals,
  };
}
