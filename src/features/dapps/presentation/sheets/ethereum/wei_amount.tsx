import { DappAmount } from '../dapp_amount';
import { formatWei } from '../format_eth_amount';

/** Fees are estimated; what leaves the wallet is exact. */
export function WeiAmount({ wei, isApproximate = false }: { wei: bigint; isApproximate?: boolean }) {
  return <DappAmount figure={formatWei(wei, { approximate: isApproximate })} />;
}
