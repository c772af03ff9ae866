/*
 * Turns a decoded Tron intent into the rows that tell what the transaction does. Payments in TRX
 * and TRC-10 tokens are laid out here, while token transfers, allowances and contract calls go to
 * row components from the folder above. `holdings` is handed on to the rows that deal with tokens.
 */
import { SendInfoRow } from '#/design_system/payment/send_info_row';
import { AccountDappMessages } from '#/l10n/account_dapp_messages';
import { DappMessages } from '#/l10n/dapp_messages';
import { TronDappMessages } from '#/l10n/tron_dapp_messages';
import type { DappRequester } from '../../../frame/dapp_approval_request';
import type { TronTxIntent } from '../../../tron/tron_tx_intent';
import { AddressRow } from '../address_row';
import { AllowanceRows, shownAllowanceOf } from '../allowance_rows';
import { ContractCallRows } from '../contract_call_rows';
import { HeldRow } from '../held_row';
import { TokenAmount } from '../token_amount';
import { TokenTransferRows } from '../token_transfer_rows';
import { TrxAmount } from './trx_amount';

interface TronIntentRowsProps extends Pick<DappRequester, 'holdings'> {
  readonly intent: TronTxIntent;
}

/** What the transaction does, as far as anybody can read it. */
export function TronIntentRows({ holdings, intent }: TronIntentRowsProps) {
  // There is no default case, so a kind added to the union needs a case here, or nothing is shown
  // for it.
  switch (intent.kind) {
    case 'trxTransfer':
      return (
        <>
          <AddressRow label={DappMessages.to} address={intent.to} />
          <SendInfoRow label={DappMessages.amount} isEmphasized viewKey="tron_tx_amount">
            <TrxAmount sun={intent.amount} />
          </SendInfoRow>
        </>
      );
    // The intent names the token by its id alone. Decimals and ticker are therefore passed as
    // null, both for the amount and for what is held, and `holdings` is looked up by the same id.
    case 'trc10Transfer':
      return (
        <>
          <SendInfoRow label={AccountDappMessages.token}>
            {TronDappMessages.xBrowserTronTxTrc10Token(intent.tokenId)}
          </SendInfoRow>
          <AddressRow label={DappMessages.to} address={intent.to} />
          <SendInfoRow label={DappMessages.amount} isEmphasized viewKey="tron_tx_amount">
            <TokenAmount amount={intent.amount} decimals={null} ticker={null} />
          </SendInfoRow>
          <HeldRow
            held={holdings?.get(intent.tokenId)}
            decimals={null}
            ticker={null}
            viewKey="tron_tx_amount_held"
          />
        </>
      );
    case 'tokenTransfer':
      return <TokenTransferRows {...intent} holdings={holdings} viewKey="tron_tx_amount" />;
    case 'tokenApprove':
      return <AllowanceRows allowance={shownAllowanceOf(intent, holdings)} viewKey="tron_tx_allowance" />;
    case 'contractCall': {
      const { callValue, contract, ofToken } = intent;
      // A call that carries a token intent shows those rows first, under the key `tron_tx_tokens`,
      // since `tron_tx_amount` belongs to the call's own value. A `callValue` of 0n gives `false`
      // in place of an amount, while 1n gives a TRX amount.
      return (
        <>
          {/* Above what says little, where people see it at once. */}
          {ofToken?.kind === 'tokenTransfer' && (
            <TokenTransferRows {...ofToken} holdings={holdings} viewKey="tron_tx_tokens" />
          )}
          {ofToken?.kind === 'tokenApprove' && (
            <AllowanceRows allowance={shownAllowanceOf(ofToken, holdings)} viewKey="tron_tx_allowance" />
          )}
          <ContractCallRows
            contract={contract}
            value={callValue > 0n && <TrxAmount sun={callValue} />}
            viewKey="tron_tx_amount"
          />
        </>
      );
    }
  }
}
