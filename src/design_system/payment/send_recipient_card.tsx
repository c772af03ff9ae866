/*
 * Shows the recipient of a payment by a title, where there is one, and by the address in a short
 * or a full form. A single local flag picks the form and is flipped by the button at the foot of
 * the card. It lives in the component alone, so a card that is mounted anew starts short again.
 * The button for contacts is drawn only when a handler is passed, and the saving itself is left to
 * that handler.
 */
import { useState } from 'react';
import { SendMessages } from '#/l10n/send_messages';
import { AddressLine } from '../address/address_line';
import { FullAddress } from '../address/full_address';
import { PersonAddIcon } from '../icons/icons';
import { AccentSurface } from '../surfaces/accent_surface';
import styles from './send_recipient_card.module.css';

interface SendRecipientCardProps {
  readonly address: string;
  /** Without the "@", when the payment was addressed to it. */
  readonly alias?: string | null;
  /** How the user calls whoever has the address. */
  readonly name?: string | null;
  /** Offers to add the recipient to the contacts. */
  readonly onSave?: () => void;
  /** "send_review" for "send_review_address" and so on. */
  readonly keyPrefix: string;
}

/** Who gets a payment. Its address can be seen whole. */
export function SendRecipientCard({ address, alias, name, onSave, keyPrefix }: SendRecipientCardProps) {
  const [isFull, setIsFull] = useState(false);
  const title = alias ? `@${alias}` : name;
  // Both forms of the address carry this same key, so a lookup finds the address whether or not it
  // is unfolded.
  const addressKey = `${keyPrefix}_address`;
  return (
    <AccentSurface variant="card" padding="16px 18px">
      <div className={styles.card}>
        <div className={styles.line} data-stacked={isFull || !!title}>
          <span className={styles.label}>{SendMessages.recipient}</span>
          {title && (
            <bdi className={styles.name} data-alias={!!alias} data-key={`${keyPrefix}_recipient_name`}>
              {title}
            </bdi>
          )}
          {isFull ? (
            <FullAddress
              address={address}
              accentColor="#fff"
              accentWeight={700}
              selectable
              className={styles.address}
              viewKey={addressKey}
            />
          ) : (
            <AddressLine
              address={address}
              emphasisChars={6}
              className={styles.address}
              viewKey={addressKey}
            />
          )}
          {onSave && (
            <button
              type="button"
              className={styles.save}
              title={SendMessages.addRecipientToContacts}
              data-key={`${keyPrefix}_save_recipient`}
              data-ripple
              onClick={onSave}
            >
              <PersonAddIcon size={16} />
              <span>{SendMessages.addContact}</span>
            </button>
          )}
        </div>
        <button
          type="button"
          className={styles.toggle}
          aria-expanded={isFull}
          data-key={`${keyPrefix}_address_toggle`}
          data-ripple
          onClick={() => setIsFull(!isFull)}
        >
          {isFull ? SendMessages.hideFullAddress : SendMessages.showFullAddress}
        </button>
      </div>
    </AccentSurface>
  );
}
