/** What people see of a message by which they sign in. */
export interface SiweFields {
  readonly domain: string;
  readonly statement: string | null;
  readonly uri: string | null;
}

const request = ' wants you to sign in with your Ethereum account:';
const account = /^0x[0-9a-fA-F]{40}$/;
const field = /^URI: /;
/** Nothing that anybody could be made to say. Resources that are no pages can let others act in their name. */
const ordinaryLine =
  /^(?:(?:URI|Version|Chain ID|Nonce|Issued At|Expiration Time|Not Before|Request ID): \S*|Resources:|- (?:https?|ipfs):\/\/\S+)?$/;

/** Null for an ordinary message. */
export function parseSiweMessage(text: string): SiweFields | null {
  const lines = text.split('\n');
  const [first = '', second = ''] = lines;
  const opening = first.trimEnd();
  if (!opening.endsWith(request) || !account.test(second.trim())) {
    return null;
  }
  const site = opening.slice(0, -request.length);
  const domain = site.slice(site.includes('://') ? site.indexOf('://') + 3 : 0).trim();
  if (domain === '') {
    return null;
  }
  const { fieldStart, statement } = statementIn(lines);
  const uri = lines
    .slice(fieldStart)
    .map((line) => [
      line.slice(0, Math.max(line.indexOf(':'), 0)).trim(),
      line.slice(line.indexOf(':') + 1).trim(),
    ])
    .findLast(([key]) => key === 'URI')?.[1];
  return { domain, statement, uri: uri ?? null };
}

/** Whether the fields tell all that somebody says by signing it. Otherwise they have to read the whole text. */
export function isOrdinarySignIn(text: string): boolean {
  const lines = text.split('\n').map((line) => line.trimEnd());
  const site = lines[0]?.slice(0, -request.length) ?? '';
  return (
    /^(?:https?:\/\/)?[^\s/]+$/.test(site) &&
    lines.slice(statementIn(lines).fieldStart).every((line) => ordinaryLine.test(line))
  );
}

/** `host` has its port when it isn't the usual one. */
export function siweDomainMatches({ domain }: SiweFields, host: string): boolean {
  return domain.toLowerCase() === host.toLowerCase();
}

/** Blank lines stand around a statement, and may stand there without one. */
function statementIn(lines: readonly string[]) {
  const [, , third, fourth, fifth] = lines;
  if (third === undefined || third.trim() !== '') {
    return { statement: null, fieldStart: 2 };
  }
  if (fourth === undefined || fourth.trim() === '' || field.test(fourth)) {
    return { statement: null, fieldStart: 3 };
  }
  const isFollowed = fifth !== undefined && fifth.trim() === '';
  return { statement: fourth.trim(), fieldStart: isFollowed ? 5 : 4 };
}
