import type { Asset } from '#/core/assets/asset';
import { SendInfoRow } from '#/design_system/payment/send_info_row';
import { AccountDappMessages } from '#/l10n/account_dapp_messages';
import { DappMessages } from '#/l10n/dapp_messages';
import { AddressRow } from './address_row';
import { TokenAmount } from './token_amount';
import { TokenName } from './token_name';
import { TokenNumberRow } from './token_number_row';

interface TokenTransferRowsProps {
  /** Null for a token that the wallet doesn't know. */
  readonly token: Asset | null;
  /** What the contract of such a one says. */
  readonly decimals?: number | null;
  readonly contract: string;
  readonly to: string;
  readonly amount: bigint;
  /** Which of a collection, if there can be many of each. */
  readonly number?: bigint | null;
  readonly viewKey: string;
}

export function TokenTransferRows({
  amount,
  contract,
  decimals = null,
  number = null,
  to,
  token,
  viewKey,
}: TokenTransferRowsProps) {
  const { ticker = null } = token ?? {};
  return (
    <>
      <SendInfoRow label={AccountDappMessages.token}>
        <TokenName ticker={ticker} id={contract} />
      </SendInfoRow>
      <TokenNumberRow number={number} />
      <AddressRow label={DappMessages.to} address={to} />
      <SendInfoRow label={DappMessages.amount} isEmphasized viewKey={viewKey}>
        <TokenAmount amount={amount} decimals={token?.decimals ?? decimals} ticker={ticker} />
      </SendInfoRow>
    </>
  );
}
