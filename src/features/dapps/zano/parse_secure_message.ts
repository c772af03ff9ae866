const lastWords = ' wants you to sign in with your Zano account:';
const chains: readonly unknown[] = ['zano:mainnet', 'zano:testnet'];
const shortestNonce = 8;
/** Of an ISO 8601 time. Other texts can mean anything. */
const isoTime = /^\d{4}-\d\d-\d\d(?:T\d\d:\d\d(?::\d\d(?:\.\d+)?)?(?:Z|[+-]\d\d:?\d\d)?)?$/i;

export interface SecureMessageValues {
  readonly domain: string;
  readonly address: string;
  readonly uri: string;
}

export interface SecureMessageParse {
  /** It has the form of a message by which people sign in. */
  readonly isStructured: boolean;
  /** Null unless all of it is in order. */
  readonly values: SecureMessageValues | null;
}

/** Tells the messages by which people sign in at a site from all others. */
export function parseSecureMessage(message: string, now: number): SecureMessageParse {
  const [first = '', address = '', gap, statement, secondGap, ...rest] = message.split('\n');
  const fields = new Map(
    rest.flatMap((line): [string, string][] => {
      const end = line.indexOf(': ');
      return end < 0 ? [] : [[line.slice(0, end), line.slice(end + 2)]];
    }),
  );
  const uri = fields.get('URI');
  const expiry = fields.get('Expiration Time') ?? '';
  const domain = first.endsWith(lastWords) ? first.slice(0, -lastWords.length) : '';
  const isValid =
    domain !== '' &&
    gap === '' &&
    statement !== undefined &&
    secondGap === '' &&
    fields.get('Version') === '1' &&
    chains.includes(fields.get('Chain ID')) &&
    (fields.get('Nonce') ?? '').length >= shortestNonce &&
    isoTime.test(expiry) &&
    Date.parse(expiry) > now;
  return isValid && uri !== undefined
    ? { isStructured: true, values: { domain, address, uri } }
    : { isStructured: message.includes('\nVersion:'), values: null };
}
