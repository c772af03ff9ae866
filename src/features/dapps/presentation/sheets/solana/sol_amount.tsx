/*
 * Shows lamports as SOL: with nine decimals, 250_000_000n is 0.25.
 */
import { TokenAmount } from '../token_amount';

export function SolAmount({ lamports }: { lamports: bigint }) {
  return <TokenAmount amount={lamports} decimals={9} ticker="SOL" />;
}
