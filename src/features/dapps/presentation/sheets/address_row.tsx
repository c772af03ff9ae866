import { shortenEthAddress } from '#/core/dapps/shorten_address';
import { SendInfoRow } from '#/design_system/payment/send_info_row';
import { ShortAddress } from './short_address';

export function AddressRow({ address, label }: { address: string; label: string }) {
  return (
    <SendInfoRow label={label}>
      <ShortAddress address={address} shorten={shortenEthAddress} />
    </SendInfoRow>
  );
}
