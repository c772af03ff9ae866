/*
 * Turns a refusal into the code and message for the page, by looking its reason up in one table.
 * The type of the table asks for an entry for every reason, so a new reason doesn't compile
 * without an answer.
 */
import type { SolanaDappRefusal, SolanaRefusalReason } from './solana_dapp_refusal';

/**
 * The entries go on from "that", so they need a plural verb.
 */
const refuses = 'This wallet refuses transactions that';
const invalid = 'Invalid parameters:';

/** The error that a page gets. A detail, where there is one, follows the words that end in a colon. */
const answers: Readonly<Record<SolanaRefusalReason, readonly [code: number, message: string]>> = {
  malformed: [-32602, `${invalid} the transaction could not be read:`],
  notSigner: [4100, 'The transaction does not ask this wallet to sign.'],
  takesAccount: [4200, `${refuses} hand the wallet's account to a program.`],
  handsOverAuthority: [4200, `${refuses} hand one of the wallet's accounts to someone else.`],
  handsOverStake: [4200, `${refuses} hand the wallet's stake to someone else.`],
  withdrawsStake: [4200, `${refuses} withdraw the wallet's stake to someone else.`],
  closesToOther: [4200, `${refuses} close one of the wallet's accounts to someone else.`],
  durableNonce: [4200, `${refuses} never expire.`],
  failed: [-32000, 'The transaction would fail:'],
  expired: [-32602, `${invalid} the transaction expired; try again`],
  lookupChanged: [-32602, `${invalid} the transaction's lookup tables changed; try again`],
  messageIsTransaction: [4200, 'This wallet does not sign a transaction as a message.'],
  signInMismatch: [4200, 'The sign-in names another site, account or network:'],
};

/**
 * The detail "no funds" turns `failed` into "The transaction would fail: no funds". The words of
 * `expired` have a colon inside but not at the end, so a detail would be dropped there.
 */
export function solanaRefusalAnswer({ detail, reason }: SolanaDappRefusal) {
  const [code, message] = answers[reason];
  return { code, message: message.endsWith(':') ? `${message} ${detail ?? ''}` : message };
}
