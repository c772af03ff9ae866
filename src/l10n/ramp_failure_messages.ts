export const RampFailureMessages = {
  orderNotStored:
    "This order couldn't be saved on your device, so MoonPay wasn't opened. Free some space, then try again.",
} as const;
