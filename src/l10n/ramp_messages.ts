export const RampMessages = {
  xRampAboveMax: (amount: string) => `MoonPay's maximum is ${amount}`,
  xRampBelowMin: (amount: string) => `MoonPay's minimum is ${amount}`,
  xRampBuyLimits: (minimum: string, maximum: string) => `Min ${minimum} · Max ${maximum}`,
  xRampBuyNote: (ticker: string) =>
    `MoonPay takes the payment and checks your ID. The ${ticker} arrives in this wallet.`,
  xRampBuyPlaced: (ticker: string) =>
    `MoonPay is processing your purchase. The ${ticker} arrives in this wallet when it's done.`,
  xRampDepositBanner: (ticker: string) => `Your ${ticker} sale is waiting for your deposit.`,
  xRampDepositSubtitle: (ticker: string) => `MoonPay has set up your sale. Send the ${ticker} to finish it.`,
  xRampFeeShortfall: (ticker: string) =>
    `Not enough ${ticker} to cover the network fee. The fee is paid in ${ticker}, so add some and try again.`,
  xRampOrderBuy: (ticker: string) => `Buy ${ticker}`,
  xRampOrderSell: (ticker: string) => `Sell ${ticker}`,
  xRampRequote: (amount: string) =>
    `MoonPay now offers ${amount}. Accept or decline it from MoonPay's email.`,
  xRampRequoteBanner: (ticker: string) => `Your ${ticker} sale has a new price.`,
  xRampRequoteUntil: (amount: string, until: string) =>
    `MoonPay now offers ${amount}, until ${until}. Accept or decline it from MoonPay's email.`,
  xRampSellNote: (ticker: string) =>
    `MoonPay checks your ID and pays you out. Once the sale is set up there, you send the ${ticker} from this wallet.`,

  // The form
  buy: 'Buy',
  sell: 'Sell',
  amount: 'Amount',
  max: 'Max',
  decimalPoint: 'Decimal point',
  deleteDigit: 'Delete',
  enterAmount: 'Enter an amount',
  belowMinimum: "Below MoonPay's minimum",
  aboveMaximum: "Above MoonPay's maximum",
  notEnough: (ticker: string) => `Not enough ${ticker}`.trim(),
  balance: (amount: string) => `Balance ${amount}`,
  continue: 'Continue with MoonPay',
  chooseAsset: 'Choose an asset',
  terms: "Buying and selling are provided by MoonPay. MoonPay's Terms of Use apply.",
  termsLink: 'MoonPay Terms of Use',
  linkNotOpened: "Couldn't open that link.",
  tryAgain: 'Try again',
  unreachable: "Couldn't reach MoonPay. Check your connection and try again.",

  // Why nothing is bought or sold here
  notAvailableYet: "Buying and selling with MoonPay isn't available yet.",
  noBuyingHere: "MoonPay doesn't offer buying crypto where you are.",
  noSellingHere: "MoonPay doesn't offer selling crypto where you are.",
  nothingToBuy: "MoonPay doesn't sell this wallet's assets where you are.",
  nothingToSell: "MoonPay doesn't buy this wallet's assets where you are.",
  testModeNeedsTestnet: 'MoonPay is in test mode, which only works with testnet wallets.',
  walletOnTestnet: 'This wallet is on a testnet. MoonPay only works with mainnet wallets.',

  // What went wrong
  assetNotOffered: "MoonPay doesn't offer this asset right now.",
  addressRefused: "MoonPay didn't accept this wallet's address.",
  amountRefused: "MoonPay didn't accept this amount.",
  orderNotStarted: "MoonPay couldn't start this order. Try again.",
  tooManyAttempts: 'Too many attempts. Wait a minute and try again.',
  notResponding: "MoonPay isn't responding. Try again in a moment.",
  saleNotWaiting: "This sale isn't waiting for a deposit anymore.",
  depositUnconfirmedYet:
    "MoonPay hasn't confirmed the deposit details yet. Try Send now from your MoonPay orders in a minute.",
  depositMismatch:
    "MoonPay's deposit details didn't match this sale, so nothing was sent. Contact MoonPay support before sending anything.",

  // The orders
  orders: 'MoonPay orders',
  sendNow: 'Send now',
  dismissNotice: 'Dismiss notice',
  newPriceInEmail: "Accept or decline it from MoonPay's email.",
  submitted: 'Submitted',
  awaitingPayment: 'Waiting for payment',
  awaitingDeposit: 'Waiting for your deposit',
  depositUnconfirmed: 'Deposit unconfirmed',
  depositIsSent: 'Deposit sent',
  processing: 'Processing',
  completed: 'Completed',
  failed: 'Failed',
  newPrice: 'New price',

  // The deposit of a sale
  gettingDeposit: 'Getting the deposit details from MoonPay…',
  preparingDeposit: 'Preparing your deposit…',
  sendToMoonPay: 'Send to MoonPay',
  networkFee: 'Network fee',
  setByNetwork: 'Set by the network',
  moonPayAddress: "MoonPay's address",
  depositCompared:
    "The amount and address match what MoonPay confirmed for this sale. MoonPay locked the amount, so it can't be changed.",
  depositNotCompared:
    "MoonPay's page closed before it could confirm this address. Compare it with the one in MoonPay's email about this sale, and send only if both are the same.",
  send: (amount: string) => `Send ${amount}`,
  depositSent: 'Deposit sent. MoonPay pays out once it confirms.',
  depositUncertain:
    "The network didn't confirm the deposit went out. Check your activity before sending again.",

  // MoonPay's page
  moonPay: 'MoonPay',
  thisPage: 'This page',
  pageNotLoaded: "MoonPay didn't load. Check your connection and try again.",
  needsBrowser:
    "MoonPay's page needs Chromium, Chrome or Edge on this device. Install one of them, then try again.",
  cameraIsOff: 'Camera access is off',
  cameraIsOffHint:
    'MoonPay uses the camera to check your ID. Allow camera access for Rivevir Ovuvor in Settings.',
  ok: 'OK',

  orderNotStored:
    "This order couldn't be saved on your device, so MoonPay wasn't opened. Free some space, then try again.",
  depositNotCovered:
    'Not enough coins for this sale and its network fee, so nothing was sent. Add some, or try Send now when fees are lower.',
} as const;
