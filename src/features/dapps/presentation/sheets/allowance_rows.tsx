import { SendInfoRow } from '#/design_system/payment/send_info_row';
import { AccountDappMessages } from '#/l10n/account_dapp_messages';
import { BrowserMessages } from '#/l10n/browser_messages';
import { AddressRow } from './address_row';
import { DappWarning } from './dapp_warning';
import { showInvisible } from './show_invisible';
import { TokenAmount } from './token_amount';
import { TokenName } from './token_name';

/** What somebody else may take out of the wallet, now or later. */
export interface ShownAllowance {
  readonly spender: string;
  readonly amount: bigint;
  readonly isUnlimited: boolean;
  /** Null for a token that the wallet doesn't know. */
  readonly ticker: string | null;
  readonly tokenId: string | null;
  readonly decimals: number | null;
}

interface AllowanceProps {
  readonly allowance: ShownAllowance;
  readonly viewKey: string;
}

export function AllowanceRows({ allowance, viewKey }: AllowanceProps) {
  const { isUnlimited, spender, ticker, tokenId } = allowance;
  return (
    <>
      <SendInfoRow label={AccountDappMessages.token}>
        <TokenName ticker={ticker} id={tokenId} />
      </SendInfoRow>
      <AddressRow label={AccountDappMessages.spender} address={spender} />
      <SendInfoRow label={AccountDappMessages.allowance} isEmphasized viewKey={viewKey}>
        {isUnlimited ? AccountDappMessages.unlimited : <TokenAmount {...allowance} />}
      </SendInfoRow>
    </>
  );
}

/** Stands above the rows, where it is read before anybody approves. */
export function AllowanceWarning({ allowance, host, viewKey }: AllowanceProps & { readonly host: string }) {
  const token = showInvisible(allowance.ticker ?? AccountDappMessages.unknownToken);
  return (
    allowance.isUnlimited && (
      <DappWarning
        kind="note"
        text={BrowserMessages.xBrowserEthTxUnlimitedWarning(host, token)}
        viewKey={viewKey}
      />
    )
  );
}
