import { SendInfoRow } from '#/design_system/payment/send_info_row';
import { AccountDappMessages } from '#/l10n/account_dapp_messages';
import { DappAmount } from './dapp_amount';
import { formatEthAmount } from './format_eth_amount';

/** Which of a collection it is. Nothing for tokens of which each is like the other. */
export function TokenNumberRow({ number }: { number: bigint | null }) {
  return (
    number !== null && (
      <SendInfoRow label={AccountDappMessages.tokenNumber}>
        <DappAmount figure={formatEthAmount(number, 0)} />
      </SendInfoRow>
    )
  );
}
