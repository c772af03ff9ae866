/*
 * Shows a token transfer as rows: the token, its number if it has one, the receiver, the amount,
 * and what the wallet holds of it. Ticker and decimals are settled once at the top, so that the
 * amount and the holding below it are written alike.
 */
import type { Asset } from '#/core/assets/asset';
import { SendInfoRow } from '#/design_system/payment/send_info_row';
import { AccountDappMessages } from '#/l10n/account_dapp_messages';
import { DappMessages } from '#/l10n/dapp_messages';
import type { DappRequester } from '../../frame/dapp_approval_request';
import { AddressRow } from './address_row';
import { HeldRow, heldOf } from './held_row';
import { TokenAmount } from './token_amount';
import { TokenName } from './token_name';
import { TokenNumberRow } from './token_number_row';

interface TokenTransferRowsProps extends Pick<DappRequester, 'holdings'> {
  /** Null for a token that the wallet doesn't know. */
  readonly token: Asset | null;
  /** What the contract of such a one says. */
  readonly decimals?: number | null;
  readonly contract: string;
  /**
   * Finds the holding in `holdings`; the contract is only for showing the token.
   */
  readonly assetId: string;
  readonly to: string;
  readonly amount: bigint;
  /** Which of a collection, if there can be many of each. */
  readonly number?: bigint | null;
  readonly viewKey: string;
}

export function TokenTransferRows({
  amount,
  assetId,
  contract,
  decimals = null,
  holdings,
  number = null,
  to,
  token,
  viewKey,
}: TokenTransferRowsProps) {
  // Stays null for an unknown token, and `TokenName` then shows the contract instead.
  const { ticker = null } = token ?? {};
  // The wallet's own decimals win over what the contract says. If both are null, `TokenAmount`
  // shows raw units.
  const places = token?.decimals ?? decimals;
  return (
    <>
      <SendInfoRow label={AccountDappMessages.token}>
        <TokenName ticker={ticker} id={contract} />
      </SendInfoRow>
      <TokenNumberRow number={number} />
      <AddressRow label={DappMessages.to} address={to} />
      <SendInfoRow label={DappMessages.amount} isEmphasized viewKey={viewKey}>
        <TokenAmount amount={amount} decimals={places} ticker={ticker} />
      </SendInfoRow>
      <HeldRow
        held={heldOf(assetId, holdings)}
        decimals={places}
        ticker={ticker}
        viewKey={`${viewKey}_held`}
      />
    </>
  );
}
