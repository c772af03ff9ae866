/** Of the view that covers a page. It can come before any page's own texts are loaded. */
export const OfflineMessages = {
  title: 'No internet connection',
  body: "Your funds are safe. We'll refresh your wallet as soon as you're back online.",
  noSignal: 'No Wi-Fi signal',
  tryAgain: 'Try again',
  checking: 'Checking…',
} as const;
