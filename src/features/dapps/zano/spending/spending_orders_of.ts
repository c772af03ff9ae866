import { writeJson } from '#/core/utils/write_json';
import { otherOrder, type PageOrder, paymentOrder } from '../../frame/approved_payments';
import { parseDecimalAmount } from '../companion_amounts';
import type {
  CompanionAmountLine,
  CompanionSpending,
  CompanionTransferDestination,
} from '../companion_requests';
import { mostDecimals } from './companion_asset';

/** In characters. So much of an address says nothing but whose it is. */
const keysLength = 80;

/** What it costs, and who gets that. Asked for by the site at `origin`, of the wallet with this address. */
export function spendingOrdersOf(
  spending: CompanionSpending,
  call: { readonly address: string; readonly origin: string },
): readonly PageOrder[] {
  const orderOf = (line: CompanionAmountLine, payee: string, amount = atomicIn(line)) =>
    amount > 0n ? [paymentOrder(call, { asset: assetIn(line), payee, amount })] : [];
  switch (spending.kind) {
    case 'transfer': {
      const { destinations } = spending;
      const line = spending.total ?? destinations[0]?.amount;
      return line
        ? [...mainSharesIn(destinations), [call.origin, atomicIn(line)] as const].flatMap(([payee, amount]) =>
            orderOf(line, payee, amount),
          )
        : [];
    }
    case 'ionicSwap':
    case 'swapAccept': {
      const { receive, send } = spending;
      const [asset, payee] = [assetIn(send), `swap/${assetIn(receive)}`];
      return [paymentOrder(call, { asset, payee, amount: atomicIn(send), kind: 'trade' })];
    }
    case 'burn': {
      const { amount, payment } = spending;
      return [
        ...orderOf(amount, 'burn'),
        ...(payment ? orderOf(payment.amount, payeeIn(payment.address)) : []),
      ];
    }
    default:
      return [otherOrder(`${call.address} ${writeJson(spending).replaceAll(' ', '')}`)];
  }
}

/** Without a small fee for the site, which is the same each time. */
function mainSharesIn(destinations: readonly CompanionTransferDestination[]) {
  const shares = new Map<string, bigint>();
  let total = 0n;
  for (const { address, amount } of destinations) {
    const payee = payeeIn(address);
    shares.set(payee, (shares.get(payee) ?? 0n) + atomicIn(amount));
    total += atomicIn(amount);
  }
  return [...shares].filter(([, amount]) => 10n * amount >= total);
}

function atomicIn({ amount }: CompanionAmountLine): bigint {
  return parseDecimalAmount(amount, mostDecimals) ?? 0n;
}

/** Shops give each order an address of its own, which differs at its end alone: the number of the order stands there. */
function payeeIn(address: string): string {
  return /^a?iZ/.test(address) ? address.slice(0, keysLength) : address;
}

/** Its ticker tells it only if the app knows it. */
function assetIn({ ticker, unverifiedId }: CompanionAmountLine): string {
  return unverifiedId ?? ticker;
}
