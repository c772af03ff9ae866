/*
 * Holds the texts of the prompts in which a web app asks to connect, to sign, to send or to add a
 * token. Fixed sentences are plain strings; where a site, a spender or a token has to be named,
 * the entry is a function that puts it into the sentence. The functions insert what they get
 * unchanged, so the caller decides how a site or a token is written. The const assertion binds the
 * type checker alone: nothing is frozen at run time.
 */
import { plural } from './plural';

/** What web apps of Ethereum, Solana and TRON ask, beside what those of Zano ask too. */
export const AccountDappMessages = {
  network: 'Network',
  abilities: ['See your address and balances', 'Ask you to approve transactions and signatures'],
  signTitle: 'Sign message',
  signInTitle: 'Sign in',
  signTypedTitle: 'Sign typed data',
  sign: 'Sign',
  signingFor: 'Signing for',
  type: 'Type',
  statement: 'Statement',
  uri: 'URI',
  hexNotice: 'This message is not text, so its raw bytes are shown.',
  trustWarning:
    'Only sign for sites you trust. A signature can authorise actions on your behalf, such as token orders or permits.',
  /** For what nobody can read, or not all of it. */
  unseenSignature:
    "Only sign for sites you trust. This wallet can't tell what this signature does: it could give away all that you have deposited or let others spend.",

  /** The same by a signature, which keeps its power for later. */
  ordersOwnProgram:
    'This is an order to your own account. If your account runs a program, whoever gets the signature can move everything in it.',
  mayOrderOwnProgram:
    'If your account runs a program, whoever gets this signature could move everything in it.',
  callsOwnProgram:
    'Your account runs a program, and this site wants to call it. That can move everything in your account.',
  callsNobody:
    'This site calls a contract that does not exist on Ethereum. It may be meant for another network, and what you send there can be lost.',

  unseen:
    "It calls a contract that this wallet can't look into. What you have there or let it spend, such as tokens or deposits, could go to someone else. Only approve if you trust this site.",

  confirmSend: 'Confirm send',
  confirmTransaction: 'Confirm transaction',
  approveSpending: 'Approve token spending',
  token: 'Token',
  unknownToken: 'Unknown token',
  tokenNumber: 'Token ID',
  held: 'You have',
  spender: 'Spender',
  allowance: 'Allowance',
  unlimited: 'Unlimited',
  personalSpender:
    "The spender looks like somebody's own account, not like a service. Honest sites almost never ask for that. Thieves do.",
  // For a single collectible, so it needs neither a token name nor an amount. Its counterpart for
  // a whole balance is xBrowserEthTxUnlimitedWarning.
  mayMoveOne: (spender: string) =>
    `${spender} could move this collectible at any time, now or later. Only approve if you trust this site.`,
  /** For a spender that all sites use, and that waits for the person's next yes. */
  takenByNextYes: (token: string) =>
    `After this, a site needs only one more yes from you to move your ${token}. Read each request.`,
  takesBack: 'This takes back one allowance. Others that you gave or signed before still count.',
  mayBeCollectible: 'If this token is a collectible, the number says which one, not how many.',
  unknownPrice: "This wallet can't tell",
  offersCollectible: 'Whoever pays what this order asks gets the collectible. Check what you receive for it.',
  contract: 'Contract',
  value: 'Value',
  function: 'Function',
  data: 'Data',
  maxFee: 'Max fee',
  total: 'Total',
  showData: 'Show data',
  hideData: 'Hide data',

  addTokenTitle: 'Add token',
  symbol: 'Symbol',
  name: 'Name',
  decimals: 'Decimals',
  namedBySite: 'The token contract has no symbol. The one above is what the site calls it.',
  // For a token that bears a known ticker without being that token: 'ABC' gives "This is not the
  // ABC that your wallet knows."
  namesake: (ticker: string) =>
    `This is not the ${ticker} that your wallet knows. Anybody can give a token that name.`,
  /** For one that the app doesn't know. */
  anyName: 'Anybody can give a token any name. Only its contract tells whether it is the one you expect.',
  readFromContract: 'Symbol and decimals were read from the token contract, not from the site.',

  xBrowserEthConnectBody: (site: string) => `${site} is asking to connect to your Ethereum wallet.`,
  xBrowserEthSignBody: (site: string) => `${site} is asking you to sign a message with your Ethereum key.`,
  // The domain named in the message comes first, then the site that asks. Both are strings, so the
  // compiler does not notice when they are swapped, and the warning would then say the opposite.
  // With 'bank.example' and 'shop.example' it reads "for bank.example, not shop.example".
  xBrowserEthSignDomainMismatch: (domain: string, site: string) =>
    `This sign-in message is for ${domain}, not ${site}. It may be a phishing attempt.`,
  xBrowserEthSignInBody: (site: string) => `${site} is asking you to sign in with your Ethereum wallet.`,
  // The sentence names no field of the data, so the prompt has to show them all for this advice to
  // make sense.
  xBrowserEthSignTypedBody: (site: string) =>
    `${site} is asking you to sign structured data. Review every field before approving.`,
  // Both forms are built before plural picks one. A count of 1 gives '1 byte', and 68 gives '68
  // bytes'.
  xBrowserEthTxDataBytes: (count: number) => plural(count, { one: '1 byte', other: `${count} bytes` }),
  // Takes a string, since raw token amounts can be larger than a number can hold exactly. Nothing
  // is scaled: '1500000' reads '1500000 units', whatever decimals the token has.
  xBrowserEthTxRawUnits: (units: string) => `${units} units`,
  // The spender comes first and the token second. Swapped, it would still compile but name the
  // token as the one who can take the money.
  xBrowserEthTxUnlimitedWarning: (spender: string, token: string) =>
    `${spender} could move all of your ${token} at any time, now or later. Only approve if you trust this site.`,
  xBrowserEthWatchBody: (site: string) => `${site} suggests adding this token to your wallet.`,
} as const;
