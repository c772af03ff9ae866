import { erc20AssetId } from '#/core/wallet/evm/erc20_asset_id';
import { SendInfoRow } from '#/design_system/payment/send_info_row';
import { DappMessages } from '#/l10n/dapp_messages';
import type { EthTxIntent } from '../../../ethereum/decode_eth_calldata';
import { AddressRow } from '../address_row';
import { AllowanceRows, type ShownAllowance } from '../allowance_rows';
import { ContractCallRows } from '../contract_call_rows';
import { TokenTransferRows } from '../token_transfer_rows';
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
      const { recipient, to, ...transfer } = intent;
      return <TokenTransferRows {...transfer} contract={to} to={recipient} viewKey="eth_tx_amount" />;
    }
    case 'tokenApprove':
      return <AllowanceRows allowance={shownAllowanceOf(intent)} viewKey="eth_tx_allowance" />;
    case 'contractCall': {
      const { dataLength, ofToken, selector, to, value } = intent;
      return (
        <>
          {/* Above what says little, where people see it at once. */}
          {ofToken?.kind === 'tokenTransfer' && (
            <TokenTransferRows
              {...ofToken}
              contract={ofToken.to}
              to={ofToken.recipient}
              viewKey="eth_tx_tokens"
            />
          )}
          {ofToken?.kind === 'tokenApprove' && (
            <AllowanceRows allowance={shownAllowanceOf(ofToken)} viewKey="eth_tx_allowance" />
          )}
          <ContractCallRows
            contract={to}
            selector={selector}
            dataLength={dataLength}
            value={value > 0n && <WeiAmount wei={value} />}
            viewKey="eth_tx_amount"
          />
        </>
      );
    }
  }
}

export function shownAllowanceOf(intent: Extract<EthTxIntent, { kind: 'tokenApprove' }>): ShownAllowance {
  const { allowance, decimals = null, number, spender, to, token, unlimited } = intent;
  return {
    spender,
    amount: allowance,
    number,
    isUnlimited: unlimited,
    ticker: token?.ticker ?? null,
    tokenId: to,
    assetId: erc20AssetId(to),
    decimals: token?.decimals ?? decimals,
  };
}
