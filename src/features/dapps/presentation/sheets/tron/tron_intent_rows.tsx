import { tronTokenAssetId } from '#/core/wallet/tron/tron_token_asset_id';
import { SendInfoRow } from '#/design_system/payment/send_info_row';
import { BrowserMessages } from '#/l10n/browser_messages';
import { DappMessages } from '#/l10n/dapp_messages';
import { ProviderMessages } from '#/l10n/provider_messages';
import type { TronTxIntent } from '../../../tron/tron_tx_intent';
import { AddressRow } from '../address_row';
import { AllowanceRows, type ShownAllowance } from '../allowance_rows';
import { ContractCallRows } from '../contract_call_rows';
import { TokenAmount } from '../token_amount';
import { TokenTransferRows } from '../token_transfer_rows';
import { TrxAmount } from './trx_amount';

/** What the transaction does, as far as anybody can read it. */
export function TronIntentRows({ intent }: { intent: TronTxIntent }) {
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
    case 'trc10Transfer':
      return (
        <>
          <SendInfoRow label={ProviderMessages.token}>
            {BrowserMessages.xBrowserTronTxTrc10Token(intent.tokenId)}
          </SendInfoRow>
          <AddressRow label={DappMessages.to} address={intent.to} />
          <SendInfoRow label={DappMessages.amount} isEmphasized viewKey="tron_tx_amount">
            <TokenAmount amount={intent.amount} decimals={null} ticker={null} />
          </SendInfoRow>
        </>
      );
    case 'tokenTransfer':
      return <TokenTransferRows {...intent} viewKey="tron_tx_amount" />;
    case 'tokenApprove':
      return <AllowanceRows allowance={shownAllowanceOf(intent)} viewKey="tron_tx_allowance" />;
    case 'contractCall': {
      const { callValue, contract, data, ofToken, selector } = intent;
      return (
        <>
          {/* Above what says little, where people see it at once. */}
          {ofToken?.kind === 'tokenTransfer' && <TokenTransferRows {...ofToken} viewKey="tron_tx_tokens" />}
          {ofToken?.kind === 'tokenApprove' && (
            <AllowanceRows allowance={shownAllowanceOf(ofToken)} viewKey="tron_tx_allowance" />
          )}
          <ContractCallRows
            contract={contract}
            selector={selector}
            dataLength={data.length / 2}
            value={callValue > 0n && <TrxAmount sun={callValue} />}
            viewKey="tron_tx_amount"
          />
        </>
      );
    }
  }
}

export function shownAllowanceOf(intent: Extract<TronTxIntent, { kind: 'tokenApprove' }>): ShownAllowance {
  const { amount, contract, decimals = null, spender, token, unlimited } = intent;
  return {
    spender,
    amount,
    isUnlimited: unlimited,
    ticker: token?.ticker ?? null,
    tokenId: contract,
    assetId: tronTokenAssetId(contract),
    decimals: token?.decimals ?? decimals,
  };
}
