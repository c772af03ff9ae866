import { writeJson } from '#/core/utils/write_json';
import { largestShareOf } from '#/core/wallet/payments/largest_share';
import { parseDecimalAmount } from '../companion_amounts';
import type {
  CompanionAmountLine,
  CompanionSpending,
  CompanionTransferDestination,
} from '../companion_requests';
import { mostDecimals } from './companion_asset';

/** In characters. So much of an address says nothing but whose it is. */
const keysLength = 80;

/** Tells equal ones: who is paid, or what for, and how much. */
export function spendingOrderOf(spending: CompanionSpending): string {
  switch (spending.kind) {
    case 'transfer':
      return paymentIn(spending.destinations);
    case 'ionicSwap':
    case 'swapAccept': {
      const { receive, send } = spending;
      return `swap ${assetIn(receive)} ${assetIn(send)} ${send.amount}`;
    }
    case 'burn': {
      const { amount, payment } = spending;
      return paymentIn(payment ? [payment] : []) || `burn ${assetIn(amount)} ${amount.amount}`;
    }
    default:
      return writeJson(spending).replaceAll(' ', '');
  }
}

/** Empty: nobody gets anything. */
function paymentIn(destinations: readonly CompanionTransferDestination[]): string {
  const shares = destinations.map(({ address, amount }) => ({
    payee: `${assetIn(amount)} ${payeeIn(address)}`,
    amount: parseDecimalAmount(amount.amount, mostDecimals) ?? 0n,
  }));
  const most = largestShareOf(shares);
  return most && most.amount > 0n ? `${most.payee} ${most.amount}` : '';
}

/** Shops give each order an address of its own, which differs at its end alone: the number of the order stands there. */
function payeeIn(address: string): string {
  return /^a?iZ/.test(address) ? address.slice(0, keysLength) : address;
}

/** Its ticker tells it only if the app knows it. */
function assetIn({ ticker, unverifiedId }: CompanionAmountLine): string {
  return unverifiedId ?? ticker;
}
