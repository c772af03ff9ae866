import { SendInfoRow } from '#/design_system/payment/send_info_row';
import { BrowserMessages } from '#/l10n/browser_messages';
import { DappMessages } from '#/l10n/dapp_messages';
import { ProviderMessages } from '#/l10n/provider_messages';
import type { TronTxIntent } from '../../../tron/tron_tx_intent';
import { AddressRow } from '../address_row';
import { AllowanceRows, type ShownAllowance } from '../allowance_rows';
import { TokenAmount } from '../token_amount';
import { TokenName } from '../token_name';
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
    case 'tokenTransfer': {
      const { amount, contract, to, token } = intent;
      return (
        <>
          <SendInfoRow label={ProviderMessages.token}>
            <TokenName ticker={token?.ticker ?? null} id={contract} />
          </SendInfoRow>
          <AddressRow label={DappMessages.to} address={to} />
          <SendInfoRow label={DappMessages.amount} isEmphasized viewKey="tron_tx_amount">
            <TokenAmount amount={amount} decimals={token?.decimals ?? null} ticker={token?.ticker ?? null} />
          </SendInfoRow>
        </>
      );
    }
    case 'tokenApprove':
      return <AllowanceRows allowance={shownAllowanceOf(intent)} viewKey="tron_tx_allowance" />;
    case 'contractCall': {
      const { callValue, contract, data, selector } = intent;
      return (
        <>
          <AddressRow label={ProviderMessages.contract} address={contract} />
          {callValue > 0n && (
            <SendInfoRow label={ProviderMessages.value} isEmphasized viewKey="tron_tx_amount">
              <TrxAmount sun={callValue} />
            </SendInfoRow>
          )}
          {selector !== null && <SendInfoRow label={ProviderMessages.function}>{selector}</SendInfoRow>}
          <SendInfoRow label={ProviderMessages.data}>
            {BrowserMessages.xBrowserEthTxDataBytes(data.length / 2)}
          </SendInfoRow>
        </>
      );
    }
  }
}

export function shownAllowanceOf(intent: Extract<TronTxIntent, { kind: 'tokenApprove' }>): ShownAllowance {
  const { amount, contract, spender, token, unlimited } = intent;
  return {
    spender,
    amount,
    isUnlimited: unlimited,
    ticker: token?.ticker ?? null,
    tokenId: contract,
    decimals: token?.decimals ?? null,
  };
}
