/*
 * Draws the add-token sheet from the cubit's state and reports what the user does through
 * callbacks, keeping no state of its own. Typed text is filtered to the characters an address may
 * have before it is reported. The lower part depends on the token: without one there is a button
 * that looks it up, and with one a preview, a warning and a button that adds it. Changing the
 * address drops the token in the cubit, which brings the first button back.
 */
import type { ContractTokenSpec } from '#/core/assets/contract_token_spec';
import { exactText } from '#/design_system/controls/exact_text';
import { formatEdit } from '#/design_system/controls/format_edit';
import { IconButton } from '#/design_system/controls/icon_button';
import { TextField } from '#/design_system/controls/text_field';
import { PasteIcon, ShieldIcon } from '#/design_system/icons/icons';
import { ProgressCircle } from '#/design_system/views/progress_circle';
import { Spoken } from '#/design_system/views/spoken';
import { AddTokenMessages } from '#/l10n/add_token_messages';
import { ViewMessages } from '#/l10n/view_messages';
import type { AddTokenState } from './add_token_cubit';
import { addTokenTexts } from './add_token_texts';
import styles from './add_token_view.module.css';
import { TokenPreviewCard } from './token_preview_card';

interface AddTokenViewProps {
  readonly spec: ContractTokenSpec;
  readonly state: AddTokenState;
  /**
   * Gets the text after the filter, not as it was typed.
   */
  readonly onTyped: (address: string) => void;
  /**
   * Carries no text, so whoever handles it has to fetch what is pasted.
   */
  readonly onPaste: () => void;
  readonly onLookUp: () => void;
  readonly onAdd: () => void;
}

export function AddTokenView({ spec, state, onTyped, onPaste, onLookUp, onAdd }: AddTokenViewProps) {
  const { address, isChecking, error, token } = state;
  // The reasons for a refusal are not needed here, as the state's error is already a full
  // sentence.
  const { subtitle, fieldHint, addressLabel, warning } = addTokenTexts(spec);
  // Works on the whole text, so it also cleans what the browser pastes: on Ethereum `eth: 0x51`
  // becomes `e0x51`, since `e` is a hex digit and the other characters before the zero are not.
  // The pattern must not have the global flag, as `test` would then carry its position over from
  // one character to the next.
  const addressCharacters = {
    formatEditUpdate: (_: string, text: string) =>
      [...text].filter((character) => spec.addressCharacter.test(character)).join(''),
  };
  // Disabling the fieldset also disables the field and the paste button inside it, so the address
  // can't be edited during a lookup. Enter looks up only while there is no token; once there is
  // one, adding it takes a press of its own button.
  return (
    <div className={styles.sheet}>
      <h2 className="title-large">{AddTokenMessages.addTokenTitle}</h2>
      <p className={styles.subtitle}>{subtitle}</p>
      <fieldset className={styles.address} disabled={isChecking}>
        <TextField
          hint={fieldHint}
          value={address}
          error={error}
          {...exactText}
          dir="ltr"
          enterKeyHint="done"
          viewKey="add_token_address"
          onChange={({ target }) => onTyped(formatEdit(target, address, [addressCharacters]))}
          onKeyDown={({ key }) => key === 'Enter' && !token && onLookUp()}
          trailing={
            <IconButton
              label={AddTokenMessages.addTokenPaste}
              icon={PasteIcon}
              size={20}
              className={styles.paste}
              viewKey="add_token_paste"
              onPressed={onPaste}
            />
          }
        />
      </fieldset>
      {/* The focus stays where the address is, and an error is an alert of its own. */}
      <Spoken text={isChecking ? ViewMessages.loading : token ? `${token.name}, ${token.ticker}` : ''} />
      {token ? (
        <>
          <TokenPreviewCard token={token} addressLabel={addressLabel} />
          <p className={styles.warning}>
            <ShieldIcon size={20} />
            {warning}
          </p>
          <button type="button" className={styles.button} data-key="add_token_confirm" onClick={onAdd}>
            {AddTokenMessages.addTokenConfirm(isolated(token.ticker))}
          </button>
        </>
      ) : (
        <button
          type="button"
          className={styles.button}
          disabled={isChecking}
          data-key="add_token_look_up"
          onClick={onLookUp}
        >
          {isChecking ? <ProgressCircle size={20} thickness={2.5} /> : AddTokenMessages.addTokenLookUp}
        </button>
      )}
    </div>
  );
}

/** A stranger's text that runs the other way would turn the words around it too. */
function isolated(text: string): string {
  // The first character opens an isolate that takes its direction from its own content, and the
  // second closes it. Both are invisible but count as characters, so a search for the button's
  // exact words has to allow for them.
  return `\u2068${text}\u2069`;
}
