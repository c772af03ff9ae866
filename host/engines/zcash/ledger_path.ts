/** Where the practice ledger of a data folder lies, for the engine and for the practice command. */
export const ledgerPath = '/support/zcash_practice_ledger';
