/*
 * Lets users tell a wallet's age as a day or as a block height. Each field hands up a change of
 * its own part of the input, so that both can be filled; the bloc then prefers the height. While
 * both are empty, a line tells that the whole chain will be scanned.
 */
import { DateField } from '#/design_system/controls/date_field';
import { TextField } from '#/design_system/controls/text_field';
import { AddWalletMessages } from '#/l10n/add_wallet_messages';
import { InfoLine } from './info_line';
import type { RestoreInput } from './restore_input';

interface RestoreAgeFieldsProps {
  /** Nobody's wallet is older. */
  readonly firstDate: Date;
  readonly disabled: boolean;
  readonly input: RestoreInput;
  readonly onChanged: (changes: Partial<RestoreInput>) => void;
}

/** From when on the chain has to be scanned, for users who know it. */
export function RestoreAgeFields({ firstDate, disabled, input, onChanged }: RestoreAgeFieldsProps) {
  const { creationDate, birthdayHeight } = input;
  // The height keeps its first nine digits and drops all else: "3,735,223" becomes "3735223". It
  // stays a string, so that empty differs from 0.
  return (
    <>
      <DateField
        label={AddWalletMessages.creationDate}
        help={AddWalletMessages.creationDateHelp}
        viewKey="restore_creation_date"
        first={firstDate}
        disabled={disabled}
        value={creationDate}
        onChanged={(creationDate) => onChanged({ creationDate })}
      />
      <TextField
        label={AddWalletMessages.birthdayHeight}
        help={AddWalletMessages.birthdayHeightHelp}
        viewKey="restore_birthday_height"
        inputMode="numeric"
        disabled={disabled}
        value={birthdayHeight}
        onChange={({ target }) => onChanged({ birthdayHeight: target.value.replace(/\D/g, '').slice(0, 9) })}
      />
      {creationDate === null && birthdayHeight === '' && <InfoLine text={AddWalletMessages.wholeChainScan} />}
    </>
  );
}
