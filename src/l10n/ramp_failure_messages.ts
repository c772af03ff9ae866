export const RampFailureMessages = {
  orderNotStored:
    "This order couldn't be saved on your device, so MoonPay wasn't opened. Free some space, then try again.",
  depositNotCovered:
    'Not enough coins for this sale and its network fee, so nothing was sent. Add some, or try Send now when fees are lower.',
} as const;
