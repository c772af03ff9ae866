import { SendInfoRow } from '#/design_system/payment/send_info_row';
import { BrowserMessages } from '#/l10n/browser_messages';
import { DappMessages } from '#/l10n/dapp_messages';
import { ProviderMessages } from '#/l10n/provider_messages';
import type { EthTxIntent } from '../../../ethereum/decode_eth_calldata';
import { AddressRow } from '../address_row';
import { AllowanceRows, type ShownAllowance } from '../allowance_rows';
import { TokenAmount } from '../token_amount';
import { TokenName } from '../token_name';
import { WeiAmount } from './wei_amount';

/** What the transaction does, as far as anybody can read it. */
export function EthIntentRows({ intent }: { intent: EthTxIntent }) {
  switch (intent.kind) {
    case 'nativeTransfer':
      return (
        <>
          <AddressRow label={DappMessages.to} address={intent.to} />
          <SendInfoRow label={DappMessages.amount} isEmphasized viewKey="eth_tx_amount">
            <WeiAmount wei={intent.value} />
          </SendInfoRow>
        </>
      );
    case 'tokenTransfer': {
      const { amount, recipient, to, token } = intent;
      return (
        <>
          <SendInfoRow label={ProviderMessages.token}>
            <TokenName ticker={token?.ticker ?? null} id={to} />
          </SendInfoRow>
          <AddressRow label={DappMessages.to} address={recipient} />
          <SendInfoRow label={DappMessages.amount} isEmphasized viewKey="eth_tx_amount">
            <TokenAmount amount={amount} decimals={token?.decimals ?? null} ticker={token?.ticker ?? null} />
          </SendInfoRow>
        </>
      );
    }
    case 'tokenApprove':
      return <AllowanceRows allowance={shownAllowanceOf(intent)} viewKey="eth_tx_allowance" />;
    case 'contractCall': {
      const { dataLength, selector, to, value } = intent;
      return (
        <>
          <AddressRow label={ProviderMessages.contract} address={to} />
          {value > 0n && (
            <SendInfoRow label={ProviderMessages.value} isEmphasized viewKey="eth_tx_amount">
              <WeiAmount wei={value} />
            </SendInfoRow>
          )}
          {selector !== null && <SendInfoRow label={ProviderMessages.function}>{selector}</SendInfoRow>}
          <SendInfoRow label={ProviderMessages.data}>
            {BrowserMessages.xBrowserEthTxDataBytes(dataLength)}
          </SendInfoRow>
        </>
      );
    }
  }
}

export function shownAllowanceOf(intent: Extract<EthTxIntent, { kind: 'tokenApprove' }>): ShownAllowance {
  const { allowance, spender, to, token, unlimited } = intent;
  return {
    spender,
    amount: allowance,
    isUnlimited: unlimited,
    ticker: token?.ticker ?? null,
    tokenId: to,
    decimals: token?.decimals ?? null,
  };
}
