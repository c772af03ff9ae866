/*
 * Shows a labelled address in a payment sheet's row, shortened by `shortenEthAddress`; callers
 * such as `AllowanceRows` pass the address in full.
 */
import { shortenEthAddress } from '#/core/address/shorten_address';
import { SendInfoRow } from '#/design_system/payment/send_info_row';
import { ShortAddress } from './short_address';

interface AddressRowProps {
  readonly address: string;
  readonly label: string;
  readonly viewKey?: string;
}

export function AddressRow({ address, label, viewKey }: AddressRowProps) {
  return (
    <SendInfoRow label={label} viewKey={viewKey}>
      <ShortAddress address={address} shorten={shortenEthAddress} />
    </SendInfoRow>
  );
}
