/*
 * Turns a request to spend into labelled rows, chosen by its `kind`. Amounts go through
 * `AmountRow`, fees through `FeeRow` and addresses through `PayeeRow`, so that one sort of value
 * looks the same in the different kinds. Both kinds of swap share `SwapRows`. The component keeps
 * no state: what is shown follows from `spending` alone.
 */
import { Fragment, type ReactNode } from 'react';
import { SendInfoRow } from '#/design_system/payment/send_info_row';
import { DappMessages } from '#/l10n/dapp_messages';
import type { CompanionAmountLine, CompanionSpending } from '../../../zano/companion_requests';
import { AmountValue, UnverifiedId } from '../amount_value';
import { OfferEndRow } from '../offer_end_row';
import { StrangerRow } from '../stranger_row';

/** What leaves the wallet, what comes, and what it costs. */
export function SpendingRows({ spending }: { spending: CompanionSpending }): ReactNode {
  switch (spending.kind) {
    case 'transfer':
      // The total comes first when there is one, then an address and an amount for each
      // destination, in the order given. With no destinations, only the total and the fee are
      // left.
      return (
        <>
          {spending.total && <AmountRow label={DappMessages.send} line={spending.total} />}
          {spending.destinations.map(({ address, amount }, index) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: they never change, and one payee can come twice
            <Fragment key={index}>
              <PayeeRow label={DappMessages.to} address={address} />
              <AmountRow label={DappMessages.amount} line={amount} />
            </Fragment>
          ))}
          <FeeRow fee={spending.fee} />
        </>
      );
    case 'ionicSwap':
      // An `expires` of 0 is falsy and becomes infinity, so the offer counts as one without an end
      // and not as one that ended at zero.
      return (
        <>
          <SwapRows {...spending} />
          {spending.counterparty && <PayeeRow label={DappMessages.with} address={spending.counterparty} />}
          <OfferEndRow end={spending.expires || Number.POSITIVE_INFINITY} viewKey="companion_swap_ends" />
          <FeeRow fee={spending.fee} />
        </>
      );
    // Accepting shows the two amounts alone: this kind gets no row for a payee, an end or a fee.
    case 'swapAccept':
      return <SwapRows {...spending} />;
    case 'alias':
      return (
        <>
          <SendInfoRow label={DappMessages.alias} isEmphasized>
            <bdi>@{spending.alias}</bdi>
          </SendInfoRow>
          <AmountRow label={DappMessages.price} line={spending.price} />
          <FeeRow fee={spending.fee} />
        </>
      );
    case 'whitelistAdd':
      // With a full name the ticker follows in brackets, as in "Some Coin (SC)"; without one the
      // ticker stands alone. `bdi` keeps a name written from right to left from reordering the
      // text around it.
      return (
        <SendInfoRow label={DappMessages.asset} isEmphasized>
          <bdi>{spending.fullName ? `${spending.fullName} (${spending.ticker})` : spending.ticker}</bdi>
          {spending.unverifiedId && <UnverifiedId id={spending.unverifiedId} />}
        </SendInfoRow>
      );
    case 'burn':
      // A burn can carry a payment to somebody as well. Its amount and payee then get their own
      // rows, apart from the burnt amount.
      return (
        <>
          <AmountRow label={DappMessages.amount} line={spending.amount} />
          {spending.payment && (
            <>
              <AmountRow label={DappMessages.send} line={spending.payment.amount} />
              <PayeeRow label={DappMessages.to} address={spending.payment.address} />
            </>
          )}
          <FeeRow fee={spending.fee} />
        </>
      );
    // A message moves nothing and costs nothing here, so there are no rows.
    case 'messageSign':
      return null;
  }
}

interface SwapRowsProps {
  readonly send: CompanionAmountLine;
  readonly receive: CompanionAmountLine;
}

function SwapRows({ receive, send }: SwapRowsProps) {
  // What is given stands above what comes back, in both kinds of swap.
  return (
    <>
      <AmountRow label={DappMessages.send} line={send} />
      <AmountRow label={DappMessages.receive} line={receive} />
    </>
  );
}

function AmountRow({ label, line }: { label: string; line: CompanionAmountLine }) {
  return (
    <SendInfoRow label={label} isEmphasized>
      <AmountValue {...line} />
    </SendInfoRow>
  );
}

function FeeRow({ fee }: { fee: CompanionAmountLine }) {
  // Unlike `AmountRow`, this one is not emphasized, so the fee stays behind the amounts.
  return (
    <SendInfoRow label={DappMessages.networkFee}>
      <AmountValue {...fee} />
    </SendInfoRow>
  );
}

/** In full: anybody can make an address that begins and ends as another one does. */
function PayeeRow({ address, label }: { address: string; label: string }) {
  return <StrangerRow label={label} value={address} />;
}
