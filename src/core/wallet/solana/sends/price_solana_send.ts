import type { SolanaRpc } from '../rpc/solana_rpc';
import { type SolanaTrial, simulateSolanaSend } from './simulate_solana_send';
import { computeUnitLimitFor, quoteSolanaFee } from './solana_fees';
import type { StagedSolanaSend } from './staged_solana_send';

interface PricedSolanaSend {
  readonly costs: Pick<StagedSolanaSend, 'computeUnitLimit' | 'fee' | 'microLamportsPerUnit'>;
  /** What the opened account holds then. */
  readonly openedLamports: bigint | null;
}

/** What a transaction costs, by its trial and by `pricing`, which was started before. */
export async function priceSolanaSend(
  rpc: SolanaRpc,
  trial: SolanaTrial,
  pricing: Promise<number>,
): Promise<PricedSolanaSend> {
  const { openedLamports, units } = await simulateSolanaSend(rpc, trial);
  const computeUnitLimit = computeUnitLimitFor(units);
  const microLamportsPerUnit = await pricing;
  const fee = quoteSolanaFee(computeUnitLimit, microLamportsPerUnit);
  return { costs: { fee, computeUnitLimit, microLamportsPerUnit }, openedLamports };
}
