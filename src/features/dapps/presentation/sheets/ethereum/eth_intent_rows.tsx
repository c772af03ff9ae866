/*
 * Turns a decoded Ethereum transaction into the rows that tell what it does. The kind of the
 * intent picks the rows: ether sent, tokens sent, an allowance, or a contract call. A call can be
 * read further in part, as a wrapping of ether or as something done to a token, and is then shown
 * by that. Amounts share view keys across the kinds, and holdings are handed on to the rows for
 * tokens.
 */
import { SendInfoRow } from '#/design_system/payment/send_info_row';
import { DappMessages } from '#/l10n/dapp_messages';
import type { EthTxIntent } from '../../../ethereum/decode_eth_calldata';
import type { EtherWrapping } from '../../../ethereum/ether_wrapping_of';
import type { DappRequester } from '../../../frame/dapp_approval_request';
import { AddressRow } from '../address_row';
import { AllowanceRows, shownAllowanceOf } from '../allowance_rows';
import { ContractCallRows } from '../contract_call_rows';
import { TokenAmount } from '../token_amount';
import { TokenTransferRows } from '../token_transfer_rows';
import { WeiAmount } from './wei_amount';

interface EthIntentRowsProps extends Pick<DappRequester, 'holdings'> {
  readonly intent: EthTxIntent;
}

/** What the transaction does, as far as anybody can read it. */
export function EthIntentRows({ holdings, intent }: EthIntentRowsProps) {
  // Each kind returns its own rows, and there is no default: a new kind of intent needs a case
  // here.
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
    case 'tokenTransfer':
      return <TokenTransferRows {...intent} holdings={holdings} viewKey="eth_tx_amount" />;
    case 'tokenApprove':
      return <AllowanceRows allowance={shownAllowanceOf(intent, holdings)} viewKey="eth_tx_allowance" />;
    case 'contractCall': {
      const { ofToken, to, value, wrapping } = intent;
      // Comes first and returns, so for a wrapping neither the contract nor the value gets a row;
      // the two amounts stand in for them.
      if (wrapping) {
        return <WrappingRows wrapping={wrapping} />;
      }
      // What is known of the token doesn't replace the call: contract and value follow below it. A
      // value of 0n turns into false, which leaves out its row.
      return (
        <>
          {/* Above what says little, where people see it at once. */}
          {ofToken?.kind === 'tokenTransfer' && (
            <TokenTransferRows {...ofToken} holdings={holdings} viewKey="eth_tx_tokens" />
          )}
          {ofToken?.kind === 'tokenApprove' && (
            <AllowanceRows allowance={shownAllowanceOf(ofToken, holdings)} viewKey="eth_tx_allowance" />
          )}
          <ContractCallRows
            contract={to}
            value={value > 0n && <WeiAmount wei={value} />}
            viewKey="eth_tx_amount"
          />
        </>
      );
    }
  }
}

/** Who wraps ether needn't read of a contract. */
function WrappingRows({ wrapping: { amount, from } }: { readonly wrapping: EtherWrapping }) {
  // Both rows show the same amount, as one ether is one WETH. With from "ETH" and an amount of
  // 1500000000000000000n, 1.5 ETH is sent and 1.5 WETH received; from "WETH" swaps the tickers.
  const into = from === 'ETH' ? 'WETH' : 'ETH';
  return [
    [DappMessages.send, from, 'eth_tx_amount'],
    [DappMessages.receive, into, 'eth_tx_receive'],
  ].map(([label, ticker = '', viewKey]) => (
    <SendInfoRow key={label} label={label} isEmphasized viewKey={viewKey}>
      <TokenAmount amount={amount} decimals={18} ticker={ticker} />
    </SendInfoRow>
  ));
}
