import { plural } from './plural';

export const PrivatePayMessages = {
  privatePayArrivesIn: (eta: string) => `In ${eta}`,
  privatePayAvailable: (amount: string) => `${amount} tdUSD available`,
  privatePayEtaHours: (hours: number) =>
    plural(hours, { one: 'about an hour', other: `about ${hours} hours` }),
  privatePayEtaMinutes: (minutes: number) => `about ${minutes} min`,
  privatePayMaximum: (amount: string) => `The largest payment costs about ${amount} tdUSD.`,
  privatePayMinimum: (amount: string) => `The smallest payment costs about ${amount} tdUSD.`,
  privatePayNeedTdusd: (needed: string, available: string) =>
    `This needs ${needed} tdUSD. You have ${available}.`,
  privatePayNetworkStandard: (network: string, standard: string) => `${network} (${standard})`,
  privatePayOnlyAvailable: (amount: string) => `Only ${amount} tdUSD available`,
  privatePayRefusalAddressTitle: (network: string) => `That isn't a valid ${network} address`,
  privatePayRefusalTokenTitle: (token: string) => `${token} can't be paid`,
  privatePayRefusalWrongNetwork: (network: string) => `This checkout wants a payment on ${network}`,
  privatePayRefusalWrongNetworkBodyToken: (token: string) =>
    `Switch it to ${token} on Ethereum, then scan the new code.`,
  privatePayRefusalWrongNetworkToken: (token: string, network: string) =>
    `This checkout wants ${token} on ${network}`,
  privatePayStageConverted: (token: string) => `Converted to ${token}`,
  privatePayStageDelivered: (network: string) => `Delivered on ${network}`,

  title: 'Private Pay',
  switchHint: 'Pay a crypto bill with tdUSD',

  // Introduction
  introSubtitle: 'Pay a crypto bill with your tdUSD.',
  introScan: 'Scan or paste the address or payment link.',
  introPaidIn: "They're paid in what they asked for: USDT, USDC, Bitcoin, Monero and more.",
  introPrivacy: 'The merchant sees Tindral Swap, not your wallet.',
  introDone: 'Got it',

  // Form
  recipientHint: 'Address or payment link',
  chooseToken: 'Choose a token',
  chooseTokenSubtitle: 'The one the checkout asks for',
  token: 'Token',
  tokenNeedsAddress: 'Enter the address first',
  youPay: 'You pay',
  noPrice: '—',
  retry: 'Retry',
  review: 'Review',
  addRecipient: 'Add a recipient',
  cannotBePaid: "Can't be paid",
  enterAmount: 'Enter an amount',
  gettingPrice: 'Getting the price…',
  belowMinimum: 'Below the minimum',
  overLimit: 'Over the limit',
  noPriceYet: 'No price yet',
  checkingBalance: 'Checking your balance…',

  // Refusals
  notPaymentCode: "That isn't a payment code",
  notPaymentCodeBody: 'It needs an Ethereum, TRON, Bitcoin, Monero or Zcash address.',
  zanoAddress: "That's a Zano address",
  zanoAddressBody: 'Tap the shield at the top to send to it.',
  otherNetwork: 'This checkout is on another network',
  otherNetworkBody: 'Switch it to Ethereum, then scan the new code.',
  tokenCannotBePaid: "That token can't be paid",
  tokenBody: 'Pick USDC, USDT, ETH or EURC on Ethereum if the checkout offers one.',
  trxAsked: 'That asks for TRX',
  trxAskedBody: 'On TRON, only USDT can be paid.',
  networksBody: 'Private Pay pays on Ethereum, TRON, Bitcoin, Monero and Zcash.',
  invalidAddressBody: 'Check it against the checkout, or scan the code again.',
  requestCannotBePaid: "That request can't be paid",
  requestBody: 'Ask the checkout for a plain address and amount.',
  unavailable: "This can't be paid right now. Try again in a few minutes.",

  // Review
  reviewTitle: 'Review payment',
  youArePaying: "You're paying",
  theyReceiveMore: 'They receive this, or a fraction more',
  theyReceiveExactly: 'They receive exactly this',
  network: 'Network',
  arrives: 'Arrives',
  updating: 'Updating…',
  priceChanged: 'The price changed. Check the new total.',
  priceExpired: 'The price expired, so nothing was sent. This is the new one.',
  bitcoinIsSlow: "Bitcoin payouts can take hours. Make sure the invoice won't expire first.",
  moneroIsSlow: 'Monero payouts take about 20 minutes. Make sure the invoice allows that.',
  merchantSees: 'The merchant sees Tindral Swap, not your wallet',
  confirm: 'Confirm & pay',
  paying: 'Paying…',

  // Why nothing was sent
  needsMemo: "The payment needs a memo the wallet can't attach, so nothing was sent.",
  noZanoAddress: 'The payment names no Zano address to pay into, so nothing was sent.',
  otherAmount: 'The payment is for another amount than the one asked, so nothing was sent.',
  closed: 'The payment was closed before it was paid, so nothing was sent.',
  namesNoPrice: 'The payment names no price, so nothing was sent.',
  notStored:
    "This payment couldn't be saved on your device, so nothing was sent. Free some space, then try again.",

  // Status
  paid: 'Paid',
  notPaid: 'Not paid',
  refunded: "The payment didn't go through, and your tdUSD was sent back to your wallet.",
  failed: "The payment didn't go through. Contact Tindral Swap support with the details below.",
  neverLeft: 'The payment never left your wallet. You can pay again.',
  checking: 'Checking…',
  checkingBody:
    "The network didn't confirm that your payment went out. Don't pay again until this finishes: it could pay twice.",
  onItsWay: 'Private Paying…',
  cannotCheck: "Can't check on the payment right now. Still trying.",
  stageSent: 'Sent from your wallet',
  stageReceived: 'Received by Tindral Swap',
  amount: 'Amount',
  to: 'To',
  youPaid: 'You paid',
  paymentId: 'Payment ID',
  copied: 'Copied',
  viewPayout: 'View payout',
  done: 'Done',
  payAnother: 'Pay another',
  /** For those who have left the screen meanwhile. */
  sent: 'Your private payment was sent.',
} as const;
