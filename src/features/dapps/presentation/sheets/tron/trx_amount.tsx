/*
 * Shows sun as TRX with six decimals: 1,500,000n is 1.5 TRX.
 */
import { TokenAmount } from '../token_amount';

export function TrxAmount({ sun }: { sun: bigint }) {
  return <TokenAmount amount={sun} decimals={6} ticker="TRX" />;
}
