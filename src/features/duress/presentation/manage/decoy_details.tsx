/*
 * Renders what is shown for one decoy wallet: its coin and name, its receive address or a line
 * saying that none is known, and one or two choices. Nothing is stored or changed here. A press
 * goes out through onChoose as a DecoyChoice, and whoever passed that callback does the work.
 */
import type { WalletRecord } from '#/core/registry/wallet_record';
import { ZareriCtaButton } from '#/design_system/controls/zareri_cta_button';
import { DeleteIcon, KeyIcon } from '#/design_system/icons/icons';
import { DuressMessages } from '#/l10n/duress_messages';
import { DuressWallet } from '../parts/duress_wallet_row';
import { DecoyAddress } from './decoy_address';
import styles from './decoy_details.module.css';

/**
 * 'phrase' comes from the button that is shown for any decoy, 'remove' from the one that is
 * rendered while isRemovable is true.
 */
export type DecoyChoice = 'phrase' | 'remove';

interface DecoyDetailsProps {
  readonly decoy: WalletRecord;
  /** The last decoy stays. */
  readonly isRemovable: boolean;
  /**
   * Runs on the press itself: no question is asked here first, even for 'remove'.
   */
  readonly onChoose: (choice: DecoyChoice) => void;
}

export function DecoyDetails({ decoy, isRemovable, onChoose }: DecoyDetailsProps) {
  // The address is tested for truthiness below, so null and an empty string both lead to the text
  // for an unknown address.
  const { coin, displayName, receiveAddress } = decoy;
  return (
    <>
      <div className={styles.header}>
        <DuressWallet coin={coin} title={displayName} subtitle={DuressMessages.decoyOf(coin.displayName)} />
      </div>
      <section className={styles.address}>
        <h2 className="title-small">{DuressMessages.receiveAddress}</h2>
        {receiveAddress ? (
          <DecoyAddress coin={coin} address={receiveAddress} />
        ) : (
          <p className={styles.text} data-key="duress_decoy_no_address">
            {DuressMessages.addressUnknown}
          </p>
        )}
      </section>
      <div className={styles.actions}>
        <ZareriCtaButton
          label={DuressMessages.showPhrase}
          leadingSvg={<KeyIcon size={22} />}
          viewKey="duress_decoy_phrase"
          onPressed={() => onChoose('phrase')}
        />
        {isRemovable && (
          <button
            type="button"
            className={styles.remove}
            data-key="duress_decoy_remove"
            onClick={() => onChoose('remove')}
          >
            <DeleteIcon size={20} />
            {DuressMessages.removeDecoy}
          </button>
        )}
      </div>
    </>
  );
}
