import { parsePaymentRequest } from '#/core/payment_links/parse_payment_request';
import type { PaymentRequest } from '#/core/payment_links/payment_request';
import { PrivatePayPayout } from '../../domain/private_pay_payout';
import { type PrivatePayResolution, PrivatePayTarget } from '../../domain/private_pay_resolution';
import { resolvePrivatePayTarget } from '../../domain/resolve_private_pay_target';
import type { PrivatePayState } from '../private_pay_state';

type Changes = Partial<PrivatePayState>;

/** What a typed payee changes. */
export function changesByRecipient(state: PrivatePayState, input: string): Changes {
  const isEmpty = input.trim() === '';
  return changesBy(state, isEmpty ? null : resolvePrivatePayTarget(parsePaymentRequest(input)), input);
}

/** What a request changes that was not typed. */
export function changesByRequest(state: PrivatePayState, request: PaymentRequest, raw: string): Changes {
  const input = request.address.trim() || raw.trim();
  return changesBy(state, resolvePrivatePayTarget(request), input);
}

/** Null: that payee can't be paid in it, or the request has named another one. */
export function changesByPayout(state: PrivatePayState, key: string): Changes | null {
  const payout = PrivatePayPayout.byKey(key);
  const { target } = state;
  return payout && target?.payout === null && payout.network === target.network
    ? { payout, amountInput: fitted(state.amountInput, payout) }
    : null;
}

function changesBy(state: PrivatePayState, resolution: PrivatePayResolution | null, input: string): Changes {
  // What a request has asked for is nothing for another payee.
  const { payout: lastPayout, target: last } = state;
  const isAsked = last?.amount != null && lastPayout?.inputFor(last.amount) === state.amountInput;
  const isSamePayee = resolution instanceof PrivatePayTarget && resolution.address === last?.address;
  const left = isAsked && !isSamePayee ? '' : state.amountInput;
  if (!(resolution instanceof PrivatePayTarget)) {
    return { recipientInput: input, resolution, amountInput: left };
  }
  const { address, amount, network } = resolution;
  const kept = state.payout?.network === network ? state.payout : null;
  const payout = resolution.payout ?? kept;
  const typed = payout ? fitted(left, payout) : left;
  return {
    recipientInput: input.trim() === address ? input : address,
    resolution,
    payout,
    amountInput: payout && amount !== null ? payout.inputFor(amount) : typed,
  };
}

/** Too many decimals can't be cut: it would be another amount. */
function fitted(input: string, { inputDecimals }: PrivatePayPayout): string {
  const [, fraction = ''] = input.split('.');
  return fraction.length > inputDecimals ? '' : input;
}
