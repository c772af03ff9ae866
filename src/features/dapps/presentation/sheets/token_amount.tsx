import { AccountDappMessages } from '#/l10n/account_dapp_messages';
import { DappAmount } from './dapp_amount';
import { formatEthAmount } from './format_eth_amount';

interface TokenAmountProps {
  readonly amount: bigint;
  /** Null for a token whose decimals nobody knows. */
  readonly decimals: number | null;
  /** Null for a token that the wallet doesn't know. */
  readonly ticker: string | null;
}

export function TokenAmount({ amount, decimals, ticker }: TokenAmountProps) {
  const figure =
    decimals === null
      ? AccountDappMessages.xBrowserEthTxRawUnits(formatEthAmount(amount, 0))
      : formatEthAmount(amount, decimals);
  return <DappAmount figure={figure} ticker={ticker} />;
}
