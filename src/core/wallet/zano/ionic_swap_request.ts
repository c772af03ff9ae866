/*
 * Builds the request for an ionic swap proposal and reads the proposal from the reply. Amounts
 * pass through `engineAmount` on the way in, and a reply without a proposal raises an error
 * instead of giving an empty text.
 */
import { TransactionException } from '../../error/transaction_errors';
import { isJsonObject, type JsonObject } from '../../utils/json_object';
import { textOrEmpty } from '../engine/engine_value';
import type { IonicSwapTerms } from '../wallet_capabilities';
import { engineAmount } from './engine_amount';

/** The params of "ionic_swap_generate_proposal". */
export function buildIonicSwapProposalParams(terms: IonicSwapTerms): JsonObject {
  const given = engineAmount(terms.giveAmount, 'give amount');
  const received = engineAmount(terms.receiveAmount, 'receive amount');
  // Seen from the wallet that proposes: it is the initiator, so what it receives goes to
  // `to_initiator`.
  return {
    proposal: {
      to_initiator: [{ asset_id: terms.receiveAssetId, amount: received }],
      to_finalizer: [{ asset_id: terms.giveAssetId, amount: given }],
      mixins: 15,
      fee_paid_by_a: engineAmount(terms.fee, 'fee'),
      expiration_time: 0,
    },
    destination_address: terms.destination,
  };
}

/** Gives the proposal as hexadecimal text. */
export function parseIonicSwapProposalResult(reply: JsonObject): string {
  const inner = isJsonObject(reply.proposal) ? reply.proposal.hex_raw_proposal : null;
  // The top-level member comes first; the nested one is used when that is empty.
  const proposal = textOrEmpty(reply.hex_raw_proposal) || textOrEmpty(inner);
  if (proposal === '') {
    throw new TransactionException('ionic_swap_generate_proposal did not return a hex_raw_proposal');
  }
  return proposal;
}
