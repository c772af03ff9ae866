/*
 * Shows what a person agrees to by signing typed data. The subject arrives already read into
 * orders, a price, an end and a summary; from these and the requester's holdings the component
 * first works out a few flags, then lays out the sheet. Warnings come first, then a card of what
 * moves, a card that tells who asks for what type, and last the fields one by one. Nothing is
 * decided here: the answer goes straight through to the approval view.
 */
import { SendInfoCard } from '#/design_system/payment/send_info_card';
import { AccountDappMessages } from '#/l10n/account_dapp_messages';
import { DappMessages } from '#/l10n/dapp_messages';
import type { StructuredData } from '../../../ethereum/eth_requests';
import { isOrderToAccount } from '../../../ethereum/is_order_to_account';
import type { DappRequester } from '../../../frame/dapp_approval_request';
import { isOddCall } from '../../../tokens/is_odd_call';
import { amountMayBeNumber } from '../../../tokens/may_name_collectible';
import type { TokenIntent } from '../../../tokens/token_intent';
import { AddressRow } from '../address_row';
import { AllowanceWarnings, shownAllowanceOf } from '../allowance_rows';
import { DappApprovalView, type DappApprovalViewProps } from '../dapp_approval_view';
import { DappWarning } from '../dapp_warning';
import { OfferEndRow } from '../offer_end_row';
import { showInvisible } from '../show_invisible';
import { ShownData } from '../shown_data';
import { StrangerRow } from '../stranger_row';
import { PersonalSpenderWarning } from '../token_warnings';
import { EthIntentRows } from './eth_intent_rows';
import { ethSheets } from './eth_sheets';
import { ethSignTitle } from './eth_sign_title';
import { PriceRows } from './price_rows';
import { TypedFields } from './typed_fields';

/** Those of which the person has some come first, and all of them stand among the fields. */
const mostOrders = 20;

/** In seconds since 1970. Orders have no word for "never", and nobody means a later day. */
const farthestEnd = Date.UTC(2100) / 1000;

/**
 * Both picked props reach DappApprovalView untouched by way of the rest object.
 */
interface EthTypedDataViewProps extends Pick<DappApprovalViewProps, 'isCovered' | 'onAnswer'> {
  readonly requester: DappRequester;
  readonly subject: StructuredData;
}

export function EthTypedDataView({ requester, subject, ...view }: EthTypedDataViewProps) {
  // A price has three states: undefined leaves its rows out, null shows them with the text for an
  // unknown price, and an intent shows its amount. An end above farthestEnd, 4,102,444,800, turns
  // into infinity, which OfferEndRow writes as never; 4,294,967,295 is such an end.
  const { data, end, etherCall = null, isRepeated, named = [], orders, price, summary } = subject;
  const { fields, name, primaryType, verifyingContract } = summary;
  // A missing map, a missing id and a balance of zero all count as not held.
  const holds = (id: string) => (requester.holdings?.get(id) ?? 0n) > 0n;
  const isHeld = ({ assetId }: TokenIntent) => holds(assetId);
  // More orders than there are rows must be admitted: with 21, one is left out of the card, so the
  // note appears; with 20 it needs another reason. The same flag takes away the general trust note
  // near the end.
  const isUnseen =
    subject.isUnseen ||
    orders.length > mostOrders ||
    orders.some((order) => isOddCall(order, requester.holdings));
  // The text serves as the React key of its warning, so the set has to merge equal ones. Two held
  // tokens without a ticker give one warning.
  const mayMove = new Set(
    named
      .filter(({ id }) => holds(id))
      .map(({ ticker }) => showInvisible(ticker ?? AccountDappMessages.unknownToken)),
  );
  // A null price still makes a sale, and so does a null number, since both are compared with
  // undefined. An amount of zero doesn't. In a sale the price stands above the orders, and
  // approvals with a bigint number get no allowance warning; one whose number is null keeps it.
  const isForSale =
    price !== undefined &&
    orders.some(({ amount, kind, number }) => kind === 'tokenApprove' && number !== undefined && amount > 0n);
  // Thieves ask for next to nothing, and a page could have it stand below all that an order sells.
  const priceRows = price !== undefined && <PriceRows price={price} />;
  // Each filter keeps the given order, so the cut at mostOrders drops tokens that aren't held
  // first. Of 25 orders with the last three held, those three lead and 17 others follow. Allowance
  // warnings run over the uncut orders instead, and their keys count places there.
  const listed = [...orders.filter(isHeld), ...orders.filter((order) => !isHeld(order))];
  return (
    <DappApprovalView
      {...view}
      title={ethSignTitle(subject)}
      requester={requester}
      bodyFor={AccountDappMessages.xBrowserEthSignTypedBody}
      network={ethSheets.network}
      approveLabel={AccountDappMessages.sign}
      denyLabel={DappMessages.reject}
      denyName="reject"
      keyPrefix="eth_sign"
      addition={
        <ShownData
          read={() => data.prettyJson}
          height={200}
          toggleKey="eth_sign_toggle_raw"
          viewKey="eth_sign_raw"
        />
      }
    >
      {isRepeated && (
        <DappWarning kind="note" text={DappMessages.approvedBefore} viewKey="eth_sign_approved_before" />
      )}
      {isOrderToAccount(summary, requester.address) && (
        <DappWarning
          kind="danger"
          text={AccountDappMessages.ordersOwnProgram}
          viewKey="eth_sign_own_program"
        />
      )}
      {orders.some(({ isForPerson }) => isForPerson) && (
        <PersonalSpenderWarning viewKey="eth_sign_personal_spender" />
      )}
      {isUnseen && (
        <DappWarning kind="note" text={AccountDappMessages.unseenSignature} viewKey="eth_sign_unseen" />
      )}
      <AllowanceWarnings
        allowances={orders.flatMap((order, index) =>
          order.kind === 'tokenApprove' && !(isForSale && typeof order.number === 'bigint')
            ? { allowance: shownAllowanceOf(order), viewKey: `eth_sign_unlimited_warning_${index}` }
            : [],
        )}
        requester={requester}
      />
      {[...mayMove].map((token) => (
        <DappWarning
          key={token}
          kind="note"
          text={AccountDappMessages.xBrowserEthTxUnlimitedWarning(requester.host, token)}
          viewKey="eth_sign_named_token"
        />
      ))}
      {isForSale && (
        <DappWarning kind="note" text={AccountDappMessages.offersCollectible} viewKey="eth_sign_offer" />
      )}
      {orders.some(amountMayBeNumber) && (
        <DappWarning kind="note" text={AccountDappMessages.mayBeCollectible} viewKey="eth_sign_collectible" />
      )}
      {(etherCall || orders.length > 0) && (
        <SendInfoCard>
          {etherCall && <EthIntentRows intent={etherCall} />}
          {isForSale && priceRows}
          {listed.slice(0, mostOrders).map((order) => (
            <EthIntentRows key={order.contract} intent={order} holdings={requester.holdings} />
          ))}
          {!isForSale && priceRows}
          {end !== undefined && (
            <OfferEndRow
              end={end > farthestEnd ? Number.POSITIVE_INFINITY : end}
              viewKey="eth_sign_offer_end"
            />
          )}
        </SendInfoCard>
      )}
      <SendInfoCard>
        <StrangerRow label={AccountDappMessages.signingFor} value={name || '—'} isEmphasized />
        <StrangerRow label={AccountDappMessages.type} value={primaryType} />
        {verifyingContract !== null && (
          <AddressRow label={AccountDappMessages.contract} address={verifyingContract} />
        )}
      </SendInfoCard>
      {!isUnseen && <DappWarning kind="note" text={AccountDappMessages.trustWarning} />}
      <TypedFields fields={fields} />
    </DappApprovalView>
  );
}
