/*
 * Renders what the signer gets in return as one emphasized row, with a second row for the token's
 * number when the price is a token transfer.
 */
import { SendInfoRow } from '#/design_system/payment/send_info_row';
import { AccountDappMessages } from '#/l10n/account_dapp_messages';
import { DappMessages } from '#/l10n/dapp_messages';
import type { EthTxIntent } from '../../../ethereum/decode_eth_calldata';
import { TokenAmount } from '../token_amount';
import { TokenName } from '../token_name';
import { TokenNumberRow } from '../token_number_row';
import { WeiAmount } from './wei_amount';

/** What comes for all that is sold, at least. Null: nobody can tell. */
export function PriceRows({ price }: { price: EthTxIntent | null }) {
  return (
    <>
      <SendInfoRow label={DappMessages.receive} isEmphasized viewKey="eth_sign_price">
        <Price price={price} />
      </SendInfoRow>
      {price?.kind === 'tokenTransfer' && <TokenNumberRow number={price.number ?? null} />}
    </>
  );
}

function Price({ price }: { price: EthTxIntent | null }) {
  switch (price?.kind) {
    case 'nativeTransfer':
      return <WeiAmount wei={price.value} />;
    case 'tokenTransfer': {
      // Decimals of a known token win over those in the intent; if neither has them, null goes on
      // to TokenAmount. Without a known token the contract is shown beside the amount, as there is
      // no ticker to name it.
      const { amount, contract, decimals = null, token } = price;
      const { ticker = null } = token ?? {};
      return (
        <>
          <TokenAmount amount={amount} decimals={token?.decimals ?? decimals} ticker={ticker} />
          {token === null && (
            <>
              {' '}
              <TokenName ticker={null} id={contract} />
            </>
          )}
        </>
      );
    }
    // A null price lands here, as its kind reads as undefined, and so do approvals and contract
    // calls.
    default:
      return AccountDappMessages.unknownPrice;
  }
}
