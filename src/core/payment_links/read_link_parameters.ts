import { PaymentLinkError } from './payment_link_error';
import { splitOnce } from './split_once';

/** People read them, and nothing else goes by them. */
const texts = ['label', 'message'];

/**
 * The trimmed parameters of a link whose format is not strict: "+" is a space, the last of a repeated key counts. Keys are
 * in small letters, because dense codes have capitals alone. A broken escape voids the link, but for those in texts: what
 * it hides may be the amount, or what the payee knows the payment by.
 */
export function readLinkParameters(query: string): ReadonlyMap<string, string> {
  const parameters = new Map<string, string>();
  for (const part of query.split('&')) {
    const [name, value] = splitOnce(part, '=');
    const key = name.toLowerCase();
    if (key === '' && value !== null) {
      continue;
    }
    try {
      parameters.set(decodeFormText(key), decodeFormText(value ?? '').trim());
    } catch {
      if (!texts.includes(key)) {
        throw new PaymentLinkError('malformed');
      }
    }
  }
  return parameters;
}

/** Throws a `URIError` at a broken escape or one that is no UTF-8. */
export function decodeFormText(text: string): string {
  return decodeURIComponent(text.replaceAll('+', ' '));
}
