export const RampFailureMessages = {
  orderNotStored:
    "This order couldn't be saved on your device, so MoonPay wasn't opened. Free some space, then try again.",
  depositNotCovered:
    "This wallet can't cover the sale and its network fee right now, so nothing was sent. Add some coins, or try Send now again when fees are lower.",
} as const;
