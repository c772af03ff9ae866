import { PaymentLinkError } from './payment_link_error';
import { splitOnce } from './split_once';

/**
 * The trimmed parameters of a link whose format is not strict: "+" is a space, the last of a repeated key counts.
 * One broken escape voids the link: whatever it hides may be the amount, or what the payee knows the payment by.
 */
export function readLinkParameters(query: string): ReadonlyMap<string, string> {
  const parameters = new Map<string, string>();
  for (const part of query.split('&')) {
    const [key, value] = splitOnce(part, '=');
    if (key === '' && value !== null) {
      continue;
    }
    try {
      parameters.set(decodeFormText(key), decodeFormText(value ?? '').trim());
    } catch {
      throw new PaymentLinkError('malformed');
    }
  }
  return parameters;
}

/** Throws a `URIError` at a broken escape or one that is no UTF-8. */
export function decodeFormText(text: string): string {
  return decodeURIComponent(text.replaceAll('+', ' '));
}
