import { PaymentLinkError } from './payment_link_error';
import { splitOnce } from './split_once';

/**
 * The trimmed parameters of a link whose format is not strict: "+" is a space, the last of a repeated key counts. Keys are
 * in small letters, because dense codes have capitals alone. Whoever asks for one with a broken escape refuses the link: it
 * may hide the amount, or the payee. In a message that nobody asks for, it does no harm.
 */
export function readLinkParameters(query: string): ReadonlyMap<string, string> {
  const parameters = new LinkParameters();
  for (const part of query.split('&')) {
    const [name, value] = splitOnce(part, '=');
    if (name !== '' || value === null) {
      parameters.add(name, value ?? '');
    }
  }
  return parameters;
}

class LinkParameters extends Map<string, string> {
  readonly #broken = new Set<string>();

  add(name: string, value: string): void {
    const key = (decodedOrNull(name) ?? name).toLowerCase();
    const text = decodedOrNull(value);
    this.set(key, (text ?? value).trim());
    if (text === null) {
      this.#broken.add(key);
    } else {
      this.#broken.delete(key);
    }
  }

  override get(key: string): string | undefined {
    if (this.#broken.has(key)) {
      throw new PaymentLinkError('malformed');
    }
    return super.get(key);
  }
}

function decodedOrNull(text: string): string | null {
  try {
    return decodeFormText(text);
  } catch {
    return null;
  }
}

/** Throws a `URIError` at a broken escape or one that is no UTF-8. */
export function decodeFormText(text: string): string {
  return decodeURIComponent(text.replaceAll('+', ' '));
}
