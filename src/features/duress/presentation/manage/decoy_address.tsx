/*
 * Shows a decoy's address as a QR code and as text, with a button to copy it and a note on how to
 * fund it. The QR code, the text and the button use the same `address`, so they can't differ.
 */
import type { CoinType } from '#/core/coins/coin_type';
import { AddressQr } from '#/design_system/address/address_qr';
import { FullAddress } from '#/design_system/address/full_address';
import { useCopy } from '#/design_system/controls/use_copy';
import { CheckIcon, CopyIcon } from '#/design_system/icons/icons';
import { DuressMessages } from '#/l10n/duress_messages';
import { duressFundingIsPublic } from '../../domain/duress_funding';
import { DuressNote } from '../parts/duress_note';
import styles from './decoy_details.module.css';

/** Where the decoy is paid to, and from where that can be done without giving it away. */
export function DecoyAddress({ coin, address }: { coin: CoinType; address: string }) {
  const { isCopied, copy } = useCopy();
  // Decides the text and the tone of the note together. On a public chain, a payment from the real
  // wallet would visibly link it to the decoy, so the note warns and points to an exchange;
  // otherwise the real wallet may pay.
  const isPublic = duressFundingIsPublic(coin);
  return (
    <>
      <AddressQr data={address} size={184} padding={14} />
      <FullAddress address={address} selectable className={styles.full} viewKey="duress_decoy_address" />
      <button
        type="button"
        className={styles.copy}
        data-key="duress_decoy_copy"
        onClick={({ currentTarget }) => void copy(currentTarget, address, DuressMessages.addressCopied)}
      >
        {isCopied ? <CheckIcon size={18} /> : <CopyIcon size={18} />}
        {DuressMessages.copyAddress}
      </button>
      <DuressNote
        text={isPublic ? DuressMessages.fundFromExchange : DuressMessages.fundFromRealWallet}
        tone={isPublic ? 'warning' : 'plain'}
        viewKey="duress_decoy_funding_note"
      />
    </>
  );
}
