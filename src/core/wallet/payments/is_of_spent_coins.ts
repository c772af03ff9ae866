/** Whether a payment is refused because another one has spent its coins, mostly one of the user's other devices. */
export function isOfSpentCoins(reason: string): boolean {
  return /spen[dt]|conflict|nullifier/i.test(reason);
}
