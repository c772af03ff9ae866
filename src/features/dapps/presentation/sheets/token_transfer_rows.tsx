import type { Asset } from '#/core/assets/asset';
import { SendInfoRow } from '#/design_system/payment/send_info_row';
import { AccountDappMessages } from '#/l10n/account_dapp_messages';
import { DappMessages } from '#/l10n/dapp_messages';
import { AddressRow } from './address_row';
import { DappAmount } from './dapp_amount';
import { formatEthAmount } from './format_eth_amount';
import { TokenAmount } from './token_amount';
import { TokenName } from './token_name';

interface TokenTransferRowsProps {
  /** Null for a token that the wallet doesn't know. */
  readonly token: Asset | null;
  readonly contract: string;
  readonly to: string;
  readonly amount: bigint;
  /** Which of a collection, if there can be many of each. */
  readonly number?: bigint | null;
  readonly viewKey: string;
}

export function TokenTransferRows({ amount, contract, number, to, token, viewKey }: TokenTransferRowsProps) {
  const { decimals = null, ticker = null } = token ?? {};
  return (
    <>
      <SendInfoRow label={AccountDappMessages.token}>
        <TokenName ticker={ticker} id={contract} />
      </SendInfoRow>
      {typeof number === 'bigint' && (
        <SendInfoRow label={AccountDappMessages.tokenNumber}>
          <DappAmount figure={formatEthAmount(number, 0)} ticker={null} />
        </SendInfoRow>
      )}
      <AddressRow label={DappMessages.to} address={to} />
      <SendInfoRow label={DappMessages.amount} isEmphasized viewKey={viewKey}>
        <TokenAmount amount={amount} decimals={decimals} ticker={ticker} />
      </SendInfoRow>
    </>
  );
}
