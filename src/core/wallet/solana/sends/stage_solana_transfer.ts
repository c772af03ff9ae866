/*
 * Checks an order for a transfer and hands it to the stager for SOL or for tokens. The asset, the
 * address and the payment request are checked first, without asking the network, so a bad order
 * fails before a node is needed. Both stagers get the same `SolanaSendOrder` and can rely on these
 * checks.
 */
import { isValidSolanaAddress } from '../../../address/codecs/is_valid_solana_address';
import type { Asset } from '../../../assets/asset';
import { TransactionException } from '../../../error/transaction_errors';
import { SolanaPaySendOptions } from '../../chain_send_options';
import type { RatePricedOrder } from '../../wallet_capabilities';
import { naming } from '../rpc/solana_node_errors';
import type { SolanaAccess } from '../solana_access';
import { solanaMintOf } from '../solana_mint_of';
import { sol } from './solana_send_refusals';
import { stageSolTransfer } from './stage_sol_transfer';
import { stageTokenTransfer } from './stage_token_transfer';
import type { SolanaSendOrder, StagedSolanaSend } from './staged_solana_send';

const mostReferences = 8;
const mostMemoBytes = 256;

/** The wallet always pays the price that the network asks for at the moment, so nobody chooses one. */
export type SolanaTransferOrder = Omit<RatePricedOrder, 'feeRate'>;

/** Puts a payment together and prices it. Throws for all that the network would refuse. */
export async function stageSolanaTransfer(
  access: SolanaAccess,
  order: SolanaTransferOrder,
): Promise<StagedSolanaSend> {
  const { amount, asset, options, sweep = false } = order;
  const mint = mintToSend(asset);
  // Spaces around a destination are forgiven here, unlike those around a reference.
  const recipient = order.destination.trim();
  if (!isValidSolanaAddress(recipient)) {
    throw new TransactionException('Not a Solana address');
  }
  // Options of another class are passed over, and the payment goes on without references or memo.
  const request = options instanceof SolanaPaySendOptions ? options : null;
  const references = request?.references ?? [];
  const memo = request?.memo ?? null;
  if (references.length > mostReferences || !references.every(isExactAddress)) {
    throw new TransactionException('The payment request has unusable references');
  }
  // The limit counts UTF-8 bytes and not characters: 128 times "é" makes 256 bytes and fits, one
  // more makes 258 and doesn't.
  if (new TextEncoder().encode(memo ?? '').length > mostMemoBytes) {
    throw new TransactionException("The payment request's memo is too long");
  }
  const send: SolanaSendOrder = { asset, recipient, amount, sweep, references, memo };
  // Only the staging runs within `naming`; what is thrown above reaches the caller as it is.
  return naming('Could not price the Solana send', () =>
    mint === null ? stageSolTransfer(access, send) : stageTokenTransfer(access, mint, send),
  );
}

/** Null for SOL. */
function mintToSend({ id }: Asset): string | null {
  const mint = solanaMintOf(id);
  // No mint alone doesn't mean SOL, because assets that aren't on Solana have none either.
  if (mint === null && id !== sol.id) {
    throw new TransactionException(`SolanaWallet cannot send ${id}`);
  }
  return mint;
}

/**
 * References are passed on just as they came, so one with spaces around it is refused rather than
 * trimmed.
 */
function isExactAddress(reference: string): boolean {
  return reference === reference.trim() && isValidSolanaAddress(reference);
}
