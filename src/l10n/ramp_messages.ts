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
} as const;
