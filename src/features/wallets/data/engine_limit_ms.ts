/** More than an engine needs to make and save a wallet. One that never answered would hold up every other change. */
export const engineLimitMs = 180_000;
