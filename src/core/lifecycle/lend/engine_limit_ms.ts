/**
 * More than a wallet needs to be made and saved: a Bitcoin restore looks for its coins for up to four minutes. One that
 * never answered would hold up every other change.
 */
export const engineLimitMs = 300_000;
