import { PaymentLinkError } from './payment_link_error';
import { splitOnce } from './split_once';

/** Every parameter of a link whose format is strict, in its order. Keys are in lower case. */
export function* readStrictParameters(
  query: string,
  decode: (text: string) => string,
): Generator<[key: string, value: string]> {
  for (const part of query.split('&')) {
    if (part !== '') {
      const [key, value] = splitOnce(part, '=');
      yield [decodeOrRefuse(key, decode).toLowerCase(), decodeOrRefuse(value ?? '', decode)];
    }
  }
}

function decodeOrRefuse(text: string, decode: (text: string) => string): string {
  try {
    return decode(text);
  } catch {
    throw new PaymentLinkError('malformed');
  }
}
