import { zanoPayLinkDomain } from '#/config/deployment';
import { isPositiveAmount } from './positive_amount';
import type { RequestedPayment } from './requested_payment';

type Payment = Omit<RequestedPayment, 'memo'>;

/** Opens a Zano wallet. */
export function buildZanoPaymentDeepLink({ address, amount, asset }: Payment): string {
  return `zano:${writeForm([
    ['action', 'send'],
    ['address', address],
    ...idOf(asset),
    ...(isPositiveAmount(amount) ? [['amount', amount.trim()] as const] : []),
  ])}`;
}

/** Opens a web page that helps to pay, also where there is no wallet. */
export function buildZanoPayLink({ address, amount, asset }: Payment): string {
  return `https://${zanoPayLinkDomain}/pay?${writeForm([
    ['amount', amount.trim()],
    ['asset', asset.ticker],
    ...idOf(asset),
    ['to', address],
  ])}`;
}

type Pair = readonly [key: string, value: string];

function idOf({ id }: Payment['asset']): readonly Pair[] {
  return id === '' ? [] : [['asset_id', id]];
}

function writeForm(pairs: readonly Pair[]): string {
  return pairs.map(([key, value]) => `${key}=${encodeFormText(value)}`).join('&');
}

/** The counterpart of `decodeFormText`. Nothing that the platform brings leaves just these characters as they are. */
function encodeFormText(text: string): string {
  return Array.from(new TextEncoder().encode(text), (byte) => {
    const character = String.fromCharCode(byte);
    if (/[A-Za-z0-9._~-]/.test(character)) {
      return character;
    }
    return character === ' ' ? '+' : `%${byte.toString(16).toUpperCase().padStart(2, '0')}`;
  }).join('');
}
