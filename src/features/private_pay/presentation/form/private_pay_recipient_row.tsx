/*
 * Shows the payee as a field while typing and as a tappable line otherwise, with the buttons that
 * fit the moment beside it. Text and verdict come from the state; what the user does goes out
 * through the actions, and the new text comes back with the next state. Below the row stands the
 * refusal of a payee that can't be paid, held back while the text may simply be unfinished.
 */
import { nativeAsset } from '#/core/assets/native_asset';
import { AddressLine } from '#/design_system/address/address_line';
import { AssetLogo } from '#/design_system/assets/asset_logo';
import { CloseIcon, ErrorCircleIcon, PasteIcon, ScannerIcon } from '#/design_system/icons/icons';
import { RecipientButtons } from '#/features/send/presentation/form/recipient/recipient_buttons';
import { RecipientField } from '#/features/send/presentation/form/recipient/recipient_field';
import { PrivatePayMessages } from '#/l10n/private_pay_messages';
import { SendMessages } from '#/l10n/send_messages';
import { PrivatePayRefusal } from '../../domain/private_pay_resolution';
import type { PrivatePayState } from '../private_pay_state';
import { privatePayRefusalText } from '../private_pay_texts';
import styles from './private_pay_recipient_row.module.css';

/**
 * Every change of the payee goes through these, so the row itself never alters the text. paste and
 * scan give nothing back: their result arrives as a new state.
 */
export interface PrivatePayRecipientActions {
  readonly startTyping: () => void;
  readonly stopTyping: () => void;
  readonly type: (text: string) => void;
  readonly clear: () => void;
  readonly paste: () => void;
  readonly scan: () => void;
}

interface PrivatePayRecipientRowProps {
  readonly state: PrivatePayState;
  readonly isTyping: boolean;
  readonly actions: PrivatePayRecipientActions;
}

/** No address is shorter, so until then somebody is still typing one. */
const shortestAddress = 26;

/** "To": who is paid, and every way to say so. */
export function PrivatePayRecipientRow({ state, isTyping, actions }: PrivatePayRecipientRowProps) {
  const { recipientInput, resolution, target } = state;
  // Trimmed for display and for measuring. The field gets the untrimmed input, or spaces would
  // vanish under the user's fingers.
  const recipient = recipientInput.trim();
  // While typing, blanks count as content, so that they can be cleared; otherwise they count as
  // nothing. Two spaces thus offer the clear button in the field, but show the hint in the closed
  // row.
  const isEmpty = (isTyping ? recipientInput : recipient) === '';
  const clear = { label: SendMessages.clearRecipient, icon: CloseIcon, act: actions.clear };
  const paste = { label: SendMessages.paste, icon: PasteIcon, act: actions.paste };
  const scan = { label: SendMessages.scan, icon: ScannerIcon, act: actions.scan };
  // An empty row offers paste and scan, an empty field only paste, and anything with content only
  // clear.
  const offered = isEmpty ? [paste, ...(isTyping ? [] : [scan])] : [clear];
  return (
    <div className={styles.recipient}>
      <div className={styles.row} data-typing={isTyping}>
        {isTyping ? (
          <RecipientField
            text={recipientInput}
            hint={PrivatePayMessages.recipientHint}
            viewKey="private_pay_destination"
            onTyped={actions.type}
            onDone={actions.stopTyping}
          />
        ) : (
          <button
            type="button"
            className={styles.content}
            data-key="private_pay_recipient_row"
            onClick={actions.startTyping}
          >
            <strong className={styles.to}>{PrivatePayMessages.to}</strong>
            {isEmpty ? (
              <span className={styles.hint}>{PrivatePayMessages.recipientHint}</span>
            ) : (
              <>
                {target && <AssetLogo asset={nativeAsset(target.network)} size={28} />}
                <AddressLine
                  address={recipient}
                  emphasisChars={6}
                  className={styles.address}
                  viewKey="private_pay_recipient_address"
                />
              </>
            )}
          </button>
        )}
        <RecipientButtons buttons={offered} />
      </div>
      {resolution instanceof PrivatePayRefusal && !isHalfTyped(resolution, recipient, isTyping) && (
        <Refusal refusal={resolution} />
      )}
    </div>
  );
}

/**
 * Only a "notPaymentCode" verdict may be down to missing characters. Other reasons are shown at
 * once, even while typing.
 */
function isHalfTyped({ reason }: PrivatePayRefusal, recipient: string, isTyping: boolean): boolean {
  // At 25 characters the refusal is still held back, at 26 it appears. Once the typing ends, it
  // appears at any length.
  return isTyping && reason === 'notPaymentCode' && recipient.length < shortestAddress;
}

/**
 * The alert role has screen readers announce the refusal when it appears, as the user's focus is
 * elsewhere at that time.
 */
function Refusal({ refusal }: { refusal: PrivatePayRefusal }) {
  const { body, title } = privatePayRefusalText(refusal);
  return (
    <p className={styles.refusal} role="alert" data-key="private_pay_recipient_status">
      <ErrorCircleIcon size={16} />
      <span>
        <strong>{title}.</strong> {body}
      </span>
    </p>
  );
}
