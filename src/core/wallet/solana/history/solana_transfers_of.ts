import type { Asset } from '../../../assets/asset';
import { isDustTransfer } from '../../is_dust_transfer';
import { type TransferPurpose, WalletTransfer } from '../../wallet_transfer';
import { sol } from '../sends/solana_send_refusals';
import type { SolanaStakeKind } from '../state/solana_stake_kind';
import type { SolanaTxRow } from '../state/solana_tx_row';

export interface SolanaActivityView {
  /** The tokens that the wallet looks after, by mint. */
  readonly tokens: ReadonlyMap<string, Asset>;
  readonly hidesDust: boolean;
  readonly hidesUnknownTokens: boolean;
  /** Milliseconds since the epoch. */
  readonly now: number;
}

/** Nobody undoes what lies this far back. */
const finalAfterMs = 120_000;
const finalConfirmations = 32;

/** The rows of the activity for one transaction: one for each asset that moved, or one for its fee alone. */
export function solanaTransfersOf(row: SolanaTxRow, view: SolanaActivityView): readonly WalletTransfer[] {
  const { now } = view;
  const time = row.time === null ? now : row.time * 1_000;
  const leg = {
    txId: row.sig,
    confirmations: now - time > finalAfterMs ? finalConfirmations : 1,
    timestamp: new Date(time),
  };
  const fee = row.payer ? row.fee + (row.setup ?? 0n) : null;
  const stake = row.failed ? null : row.stake;
  const changes = changesOf(row, view);
  const feeBearer =
    changes.find(({ assetId }) => assetId === sol.id) ?? changes.find(({ by }) => by < 0n) ?? changes[0];
  if (feeBearer) {
    return changes.map((change) => {
      const incoming = change.by > 0n;
      return new WalletTransfer({
        ...leg,
        assetId: change.assetId,
        amount: incoming ? change.by : -change.by,
        incoming,
        feeAtomic: change === feeBearer ? fee : null,
        purpose: change.assetId === sol.id ? stakePurpose(stake, incoming) : null,
      });
    });
  }
  return fee === null
    ? []
    : [
        new WalletTransfer({
          ...leg,
          assetId: sol.id,
          amount: 0n,
          incoming: false,
          feeAtomic: fee,
          purpose: stake === 'unstake' ? 'unstake' : purposeOfFee(row),
        }),
      ];
}

/** Tokens of the transaction that the wallet doesn't look after, with their decimals. */
export function solanaUnlistedTokensOf(
  { decimals }: SolanaTxRow,
  tokens: SolanaActivityView['tokens'],
): ReadonlyMap<string, number> {
  return new Map([...decimals].filter(([mint]) => !tokens.has(mint)));
}

interface Change {
  readonly assetId: string;
  readonly by: bigint;
}

function changesOf(row: SolanaTxRow, view: SolanaActivityView): readonly Change[] {
  const { hidesDust, hidesUnknownTokens, tokens } = view;
  const isShown = (by: bigint, asset: Asset | null) =>
    !(hidesDust && !row.payer && isDustTransfer({ amount: by, incoming: by > 0n }, asset));
  // The deposit for a token account is a cost of the payment, and shown with its fee.
  const spent = row.sol + (row.setup ?? 0n);
  const changes: Change[] = spent !== 0n && isShown(spent, sol) ? [{ assetId: sol.id, by: spent }] : [];
  for (const [mint, by] of row.tokens) {
    const asset = tokens.get(mint) ?? null;
    if ((asset || !hidesUnknownTokens) && isShown(by, asset)) {
      changes.push({ assetId: `solana:${mint}`, by });
    }
  }
  return changes;
}

function stakePurpose(stake: SolanaStakeKind | null, incoming: boolean): TransferPurpose | null {
  if (stake === 'stake' && !incoming) {
    return 'stake';
  }
  return stake === 'withdraw' && incoming ? 'stakeWithdrawal' : null;
}

function purposeOfFee({ failed, plain, tokens }: SolanaTxRow): TransferPurpose | null {
  if (failed) {
    return 'failed';
  }
  if (tokens.size > 0) {
    return null;
  }
  return plain ? 'selfTransfer' : 'contractCall';
}
