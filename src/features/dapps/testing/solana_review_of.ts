/*
 * Takes a recorded sample from base64 to a finished review: it parses and decodes the bytes, adds
 * the recorded simulation and reviews both against the tokens of the JSON file.
 */
import { base64 } from '@scure/base';
import { Asset } from '#/core/assets/asset';
import {
  decodeSolanaDappTransaction,
  parseSolanaDappTransaction,
} from '../solana/decode_solana_dapp_transaction';
import { reviewSolanaDappTransaction } from '../solana/review/review_solana_dapp_transaction';
import type { SolanaTransactionReview } from '../solana/review/solana_transaction_review';
import { type SolanaSample, solanaTrialOf } from './solana_trial_of';
import vectors from './web_app_solana.json';

/**
 * The ticker serves as the name unless the token brings its own, as the spread comes later.
 */
const tokens = vectors.tokens.map((token) => new Asset({ name: token.ticker, ...token }));

/** What the wallet finds out about a page's transaction. Throws what it refuses. `needsEarlier`: others are to go first. */
export function solanaReviewOf(sample: SolanaSample, { needsEarlier = false } = {}): SolanaTransactionReview {
  const { tables = {}, transaction } = sample;
  const { wallet } = vectors;
  const wire = parseSolanaDappTransaction(base64.decode(transaction), wallet);
  const decoded = decodeSolanaDappTransaction(wire, new Map(Object.entries(tables)), wallet);
  // An empty map, not null, is what says that others go first.
  const trial = { ...solanaTrialOf(sample), earlier: needsEarlier ? new Map() : null };
  return reviewSolanaDappTransaction(decoded, trial, tokens, wallet);
}
