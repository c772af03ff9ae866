export const AddTokenMessages = {
  addTokenConfirm: (symbol: string) => `Add ${symbol}`,
  addTokenFieldHint: (standard: string) => `Contract address (${standard})`,
  addTokenMintSubtitle: (network: string) =>
    `Paste the token's mint address. Its name, symbol and decimals are read from the ${network} network itself.`,
  addTokenNotAToken: (standard: string) =>
    `This contract doesn't answer like a standard ${standard} token, so it can't be added.`,
  addTokenSubtitle: (network: string) =>
    `Paste the token's contract address. Its name, symbol and decimals are read from the ${network} network itself.`,
} as const;
