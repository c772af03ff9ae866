/** On Solana a token's address is its mint, elsewhere its contract. */
export const AddTokenMessages = {
  addTokenTitle: 'Add a token',
  addTokenPaste: 'Paste',
  addTokenLookUp: 'Look up',
  addTokenAlreadyListed: 'This token is already in your list.',

  addTokenSymbol: 'Symbol',
  addTokenName: 'Name',
  addTokenDecimals: 'Decimals',

  // The symbol goes in unchanged, so USDC gives "Add USDC". AppLocalizationsEn holds the same
  // sentence under this name, and a change of wording has to be made in both.
  addTokenConfirm: (symbol: string) => `Add ${symbol}`,

  addTokenContract: 'Contract',
  // Wording for networks where a token is a contract; addTokenMintSubtitle is the Solana
  // counterpart. The network name lands in running text, so pass its display name.
  addTokenSubtitle: (network: string) =>
    `Paste the token's contract address. Its name, symbol and decimals are read from the ${network} network itself.`,
  // The hint stands in brackets, so ERC-20 gives "Contract address (ERC-20)". The mint version
  // needs no hint and is a plain string.
  addTokenFieldHint: (hint: string) => `Contract address (${hint})`,
  addTokenNoContract:
    'No contract lives at this address on this network. It may be a wallet address, or a contract on a different chain.',
  // The article belongs to the word "standard", so the inserted name can begin with a vowel or a
  // consonant without breaking the sentence.
  addTokenNotAToken: (standard: string) =>
    `This contract doesn't answer like a standard ${standard} token, so it can't be added.`,
  addTokenUnreachable: "Couldn't reach the network to check this contract. Please try again.",
  addTokenWarning:
    'Anyone can deploy a token with any name. Verify the contract address against an official source before trusting it.',

  addTokenMint: 'Mint',
  // Differs from addTokenSubtitle in one word, "mint" for "contract"; keep the two sentences in
  // step.
  addTokenMintSubtitle: (network: string) =>
    `Paste the token's mint address. Its name, symbol and decimals are read from the ${network} network itself.`,
  addTokenMintFieldHint: 'Mint address',
  addTokenNoMint:
    "This address isn't a token on this network. It may be a wallet address, a token account, or a token on a different chain.",
  addTokenMintUnnamed: "This token has no name or symbol on the network, so it can't be added.",
  addTokenMintUnreachable: "Couldn't reach the network to check this token. Please try again.",
  addTokenMintWarning:
    'Anyone can create a token with any name. Verify the mint address against an official source before trusting it.',
} as const;
