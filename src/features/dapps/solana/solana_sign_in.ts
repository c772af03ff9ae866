const headerEnd = ' wants you to sign in with your Solana account:';

export const signInFields = [
  'domain',
  'address',
  'statement',
  'uri',
  'version',
  'chainId',
  'nonce',
  'issuedAt',
  'expirationTime',
  'notBefore',
  'requestId',
] as const;

export type SolanaSignInField = (typeof signInFields)[number];

const labels: readonly (readonly [label: string, field: SolanaSignInField])[] = [
  ['URI', 'uri'],
  ['Version', 'version'],
  ['Chain ID', 'chainId'],
  ['Nonce', 'nonce'],
  ['Issued At', 'issuedAt'],
  ['Expiration Time', 'expirationTime'],
  ['Not Before', 'notBefore'],
  ['Request ID', 'requestId'],
];

/** Who signs in where. Each text is one line; what is left out is null. */
export interface SolanaSignIn extends Readonly<Record<SolanaSignInField, string | null>> {
  readonly domain: string;
  readonly address: string;
  readonly resources: readonly string[] | null;
}

/** What is signed. The site builds the same text from the same fields. */
export function solanaSignInMessage(signIn: SolanaSignIn): string {
  const { address, domain, resources, statement } = signIn;
  const lines = [
    ...labels.flatMap(([label, field]) => (signIn[field] === null ? [] : `${label}: ${signIn[field]}`)),
    ...(resources ? ['Resources:', ...resources.map((resource) => `- ${resource}`)] : []),
  ];
  const blocks = [`${domain}${headerEnd}\n${address}`, ...(statement === null ? [] : [statement])];
  return [...blocks, ...(lines.length > 0 ? [lines.join('\n')] : [])].join('\n\n');
}

/** For which site a text signs somebody in. Null for a text that doesn't. */
export function solanaSignInDomainOf(text: string): string | null {
  const [line = ''] = text.split('\n', 1);
  const header = line.trimEnd();
  return (header.endsWith(headerEnd) && header.slice(0, -headerEnd.length).trim()) || null;
}
