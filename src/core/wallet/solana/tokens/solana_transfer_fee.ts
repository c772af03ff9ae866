import { jsonMember } from '../../../utils/json_member';
import { integerOrNull } from '../rpc/solana_answers';

const mostUnits = 2n ** 64n - 1n;

/** What a token takes of each payment for itself. */
export interface SolanaTransferFee {
  readonly transferFeeBasisPoints: bigint;
  readonly maximumFee: bigint;
}

/** Rounded up, as the token program does it for each account that pays. */
export function transferFeeOn(
  { maximumFee, transferFeeBasisPoints }: SolanaTransferFee,
  amount: bigint,
): bigint {
  const fee = (amount * transferFeeBasisPoints + 9_999n) / 10_000n;
  return fee < maximumFee ? fee : maximumFee;
}

/** An issuer can change the fee for later epochs, so a mint has two. */
export function transferFeeAt(config: unknown, epoch: bigint): SolanaTransferFee | null {
  const newer = feeIn(jsonMember(config, 'newerTransferFee'));
  const older = feeIn(jsonMember(config, 'olderTransferFee'));
  return newer && epoch >= newer.epoch ? newer : (older ?? newer);
}

function feeIn(json: unknown): (SolanaTransferFee & { readonly epoch: bigint }) | null {
  const epoch = integerOrNull(jsonMember(json, 'epoch'));
  const basisPoints = integerOrNull(jsonMember(json, 'transferFeeBasisPoints'));
  const maximum = wholePart(jsonMember(json, 'maximumFee'));
  if (epoch === null || basisPoints === null || maximum === null) {
    return null;
  }
  return {
    epoch,
    transferFeeBasisPoints: basisPoints,
    maximumFee: maximum < mostUnits ? maximum : mostUnits,
  };
}

/** Nodes write a very large maximum as a fraction. */
function wholePart(value: unknown): bigint | null {
  const whole = typeof value === 'number' && Number.isFinite(value) ? BigInt(Math.trunc(value)) : value;
  return typeof whole === 'bigint' && whole >= 0n ? whole : null;
}
