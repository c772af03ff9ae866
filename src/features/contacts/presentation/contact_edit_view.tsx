/*
 * Draws the form for one contact: chain chips, name, address or alias, a line of status or error,
 * and two buttons. It keeps no text of its own: what is typed goes out through the callbacks and
 * comes back as props, so the owner has to store it for the fields to change. Both fields share
 * one key handler, which turns Enter into a step to the address field or a save.
 */
import { type KeyboardEvent, useRef } from 'react';
import { chainCapabilities } from '#/config/chain_capabilities';
import { CoinType } from '#/core/coins/coin_type';
import { longestContactName } from '#/core/contacts/normalize_contact_draft';
import { exactText } from '#/design_system/controls/exact_text';
import { GlassButton } from '#/design_system/controls/glass_button';
import { TextArea } from '#/design_system/controls/text_area';
import { TextField } from '#/design_system/controls/text_field';
import { SideBySide } from '#/design_system/layout/side_by_side';
import { AccentFieldLabel } from '#/design_system/surfaces/accent_field_label';
import { ContactsMessages } from '#/l10n/contacts_messages';
import { DirectDepositMessages } from '#/l10n/direct_deposit_messages';
import { ChainChips } from './chain_chips';
import { ContactChainChip } from './contact_chain_chip';
import styles from './contact_edit_view.module.css';

export interface ContactEditViewProps {
  readonly title: string;
  readonly coin: CoinType;
  readonly name: string;
  /** An address or an alias. */
  readonly address: string;
  /** What is known of the address. */
  readonly status: string;
  /** Why it was not saved. Takes the place of the status. */
  readonly error: string | null;
  /**
   * Disables both buttons, but not the fields or the Enter key. The owner has to ignore an
   * `onSave` that comes during a save.
   */
  readonly isSaving: boolean;
  /** Left out: the contact stays on its chain. */
  readonly onCoinChanged?: (coin: CoinType) => void;
  readonly onNameChanged: (name: string) => void;
  /**
   * Gets the text as typed, not trimmed, whether it is an address or an alias.
   */
  readonly onAddressChanged: (address: string) => void;
  readonly onCancel: () => void;
  readonly onSave: () => void;
}

export function ContactEditView(props: ContactEditViewProps) {
  const { title, coin, name, address, status, error, isSaving } = props;
  const addressField = useRef<HTMLTextAreaElement>(null);
  const saveOnEnter = (event: KeyboardEvent) => {
    // While an input method is composing, Enter confirms the proposed word and must not save half
    // a name.
    if (event.key === 'Enter' && !event.nativeEvent.isComposing) {
      // Keeps Enter from putting a line break into the address, whose field is a text area.
      event.preventDefault();
      // With "Alice" typed and no address, Enter in the name field moves on to the address. In the
      // empty address field it just stays there. Once there is an address, Enter saves from either
      // field.
      if (address === '') {
        addressField.current?.focus();
      } else {
        props.onSave();
      }
    }
  };
  // In the line below the address, null alone lets the status through: an empty error text would
  // still hide it.
  return (
    <div className={styles.sheet}>
      <h2 className="title-large">{title}</h2>
      <div className={styles.chains}>
        <AccentFieldLabel text={ContactsMessages.chain} />
        <Chains coin={coin} onChanged={props.onCoinChanged} />
      </div>
      <TextField
        hint={ContactsMessages.nameHint}
        value={name}
        maxLength={longestContactName}
        dir="auto"
        autoCapitalize="words"
        enterKeyHint={address === '' ? 'next' : 'done'}
        viewKey="contact_name_field"
        onChange={({ target }) => props.onNameChanged(target.value)}
        onKeyDown={saveOnEnter}
      />
      <div>
        <TextArea
          ref={addressField}
          fewestLines={1}
          mostLines={6}
          hint={
            chainCapabilities[coin.name].aliases
              ? ContactsMessages.zanoAddressHint
              : DirectDepositMessages.ddCoinAddressLabel(coin.displayName)
          }
          value={address}
          {...exactText}
          dir="ltr"
          enterKeyHint="done"
          viewKey="contact_address_field"
          onChange={({ target }) => props.onAddressChanged(target.value)}
          onKeyDown={saveOnEnter}
        />
        <p className={styles.status} role="status" data-error={error !== null} data-key="contact_status">
          {error ?? status}
        </p>
      </div>
      <SideBySide>
        <GlassButton
          label={ContactsMessages.cancel}
          variant="secondary"
          viewKey="contact_cancel"
          onPressed={isSaving ? undefined : props.onCancel}
        />
        <GlassButton
          label={ContactsMessages.save}
          viewKey="contact_save"
          onPressed={isSaving ? undefined : props.onSave}
        />
      </SideBySide>
    </div>
  );
}

/**
 * Without `onChanged` the row holds the contact's own chip and nothing to switch to, and the chip
 * gets undefined instead of a tap handler. With it, all coins are offered, and the selected one
 * can be tapped as well, so the owner has to cope with a coin that is no change.
 */
function Chains({ coin, onChanged }: { coin: CoinType; onChanged?: (coin: CoinType) => void }) {
  return (
    <ChainChips selected={coin}>
      {(onChanged ? CoinType.values : [coin]).map((chip) => (
        <ContactChainChip
          key={chip.name}
          coin={chip}
          isSelected={chip === coin}
          viewKey={`contact_chain_chip_${chip.name}`}
          onTap={onChanged && (() => onChanged(chip))}
        />
      ))}
    </ChainChips>
  );
}
