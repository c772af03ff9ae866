/*
 * Writes the `zcash:` URI with an optional amount and memo.
 */
import { isTransparentZcashAddress } from '#/core/payment_links/is_transparent_zcash_address';
import { clampZcashMemo, encodeZip321Memo } from '#/core/payment_links/zip321_memo';
import { exactAmount } from './exact_amount';

/** ZIP-321. Transparent addresses can't receive the memo. */
export function buildZcashPaymentUri(address: string, amount: string, memo: string): string {
  const exact = exactAmount(amount, 8);
  // A memo of nothing but spaces is left out as well.
  const text = isTransparentZcashAddress(address) ? '' : memo.trim();
  const parameters = [
    ...(exact ? [`amount=${exact.text}`] : []),
    ...(text ? [`memo=${encodeZip321Memo(clampZcashMemo(text))}`] : []),
  ];
  // The scheme stays even without parameters, and then there is no question mark.
  return `zcash:${address}${parameters.length > 0 ? `?${parameters.join('&')}` : ''}`;
}
