/*
 * Turns the results of the domain into the words and figures that the Private Pay screens show.
 * Refusals become a title with a body, and failures become one sentence, taken from the bridge's
 * own limits or words where it gave some and from the general swap messages otherwise. The
 * functions keep no state, so the same input gives the same text on the form, the review and the
 * status screen.
 */
import { VerifiedAssets } from '#/core/assets/verified_assets';
import { CoinType } from '#/core/coins/coin_type';
import { type Failure, ServerFailure } from '#/core/error/failures';
import { AmountFormatter } from '#/core/money/amount_formatter';
import { amountText } from '#/core/money/amount_text';
import { ZanoProtocol } from '#/core/money/coin_protocol';
import { TindralDollarBridge } from '#/features/swap/domain/bridge/tindral_dollar_bridge';
import { swapFailureMessage } from '#/features/swap/presentation/failures/swap_failure_message';
import { PrivatePayMessages } from '#/l10n/private_pay_messages';
import type { PrivatePayPayout } from '../domain/private_pay_payout';
import { PrivatePayQuoteFailure } from '../domain/private_pay_quote';
import type { PrivatePayRefusal } from '../domain/private_pay_resolution';

interface RefusalText {
  readonly title: string;
  readonly body: string;
}

const { tdUsd } = VerifiedAssets;
/** The bridge's texts can have any length. */
const longestRefusal = 300;
const hourMinutes = 60;
/**
 * Durations below this stay in minutes; from here on they are rounded to whole hours, so 90 is the
 * first to read as 2 hours.
 */
const longestInMinutes = 90;

/**
 * The switch has no default, so a new reason needs its own case here to get a text. Network and
 * token can be null, and titles that would name them then fall back to a general one.
 */
export function privatePayRefusalText({ network, reason, token }: PrivatePayRefusal): RefusalText {
  const texts = PrivatePayMessages;
  switch (reason) {
    case 'notPaymentCode':
      return { title: texts.notPaymentCode, body: texts.notPaymentCodeBody };
    case 'zanoAddress':
      return { title: texts.zanoAddress, body: texts.zanoAddressBody };
    case 'wrongNetwork':
      return {
        title: otherNetworkTitle(network, token),
        body: token
          ? PrivatePayMessages.privatePayRefusalWrongNetworkBodyToken(token)
          : texts.otherNetworkBody,
      };
    case 'unsupportedToken':
      return { title: cannotBePaid(token, texts.tokenCannotBePaid), body: texts.tokenBody };
    case 'trxAsked':
      return { title: texts.trxAsked, body: texts.trxAskedBody };
    case 'unsupportedNetwork':
      // The helper's message takes any name, so a network such as Solana goes through it just as a
      // token does.
      return { title: cannotBePaid(network, texts.notPaymentCode), body: texts.networksBody };
    case 'invalidAddress':
      return {
        title: network ? PrivatePayMessages.privatePayRefusalAddressTitle(network) : texts.notPaymentCode,
        body: texts.invalidAddressBody,
      };
    case 'unsupportedRequest':
      return { title: texts.requestCannotBePaid, body: texts.requestBody };
  }
}

/**
 * Without a network the token is ignored here: USDC alone gives the general title, and the body is
 * what names the token.
 */
function otherNetworkTitle(network: string | null, token: string | null): string {
  if (!network) {
    return PrivatePayMessages.otherNetwork;
  }
  return token
    ? PrivatePayMessages.privatePayRefusalWrongNetworkToken(token, network)
    : PrivatePayMessages.privatePayRefusalWrongNetwork(network);
}

function cannotBePaid(name: string | null, unnamed: string): string {
  return name ? PrivatePayMessages.privatePayRefusalTokenTitle(name) : unnamed;
}

/** Why there is no price, or why nothing was sent. */
export function privatePayFailureText(failure: Failure): string {
  if (failure instanceof PrivatePayQuoteFailure) {
    const { bound, detail, refusal } = failure;
    // A bound that is null or zero says nothing useful, so the bridge's own words are used
    // instead. With a usable bound, any refusal besides 'belowMinimum' and 'unavailable' reads as
    // a maximum.
    if (bound !== null && bound > 0n && refusal !== 'unavailable') {
      const figure = privatePayTdusdFigure(bound);
      return refusal === 'belowMinimum'
        ? PrivatePayMessages.privatePayMinimum(figure)
        : PrivatePayMessages.privatePayMaximum(figure);
    }
    return detail === null ? PrivatePayMessages.unavailable : refusalOfBridge(detail);
  }
  // The server's message is shown for status 400 alone. A 502 with a page of HTML leaves this
  // empty and gets the general swap message, as does a 400 whose message is blank.
  const refusal = failure instanceof ServerFailure && failure.statusCode === 400 ? `${failure.message}` : '';
  return refusal.trim() === '' ? swapFailureMessage(failure, CoinType.zano) : refusalOfBridge(refusal.trim());
}

/**
 * A text above the limit is cut and returned with its bracketed code, if any; refusalText gets no
 * more than 300 characters.
 */
function refusalOfBridge(text: string): string {
  return text.length > longestRefusal
    ? `${text.slice(0, longestRefusal)}…`
    : TindralDollarBridge.refusalText(text);
}

/** Null: nobody knows. */
export function privatePayEtaText(minutes: number | null): string | null {
  // Zero and negative minutes count as unknown too, so callers can leave the line out on null.
  if (minutes === null || minutes <= 0) {
    return null;
  }
  return minutes < longestInMinutes
    ? PrivatePayMessages.privatePayEtaMinutes(minutes)
    : PrivatePayMessages.privatePayEtaHours(Math.round(minutes / hourMinutes));
}

export function privatePayNetworkFeeText(): string {
  return amountText(ZanoProtocol.feeAtomic, CoinType.zano);
}

/**
 * Groups the digits, so 1,000,000,000 units read as 100,000.
 */
export function privatePayTdusdFigure(amount: bigint): string {
  return AmountFormatter.format(amount, tdUsd, { group: true });
}

export function privatePayTdusdText(amount: bigint): string {
  return amountText(amount, tdUsd);
}

/** "TRON (TRC-20)" */
export function privatePayNetworkText({ network, standard }: PrivatePayPayout): string {
  const { displayName } = network;
  return standard ? PrivatePayMessages.privatePayNetworkStandard(displayName, standard) : displayName;
}
