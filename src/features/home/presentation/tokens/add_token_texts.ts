/*
 * Chooses the wording of the add-token sheet for one chain. The address kind picks between two
 * full sets: 'mint' gets its own, and any other kind gets the contract wording. The view takes the
 * labels and the warning, while the cubit takes the three reasons for a refusal and puts them in
 * its state as errors.
 */
import type { ContractTokenSpec } from '#/core/assets/contract_token_spec';
import { AddTokenMessages } from '#/l10n/add_token_messages';

interface AddTokenTexts {
  readonly subtitle: string;
  readonly fieldHint: string;
  readonly addressLabel: string;
  readonly warning: string;
  /** Why a token can't be added. */
  readonly notThere: string;
  /**
   * There is a token, but its ticker is empty or its decimals are unknown.
   */
  readonly notUsable: string;
  /**
   * The lookup failed, so nothing is known about the address.
   */
  readonly unreachable: string;
}

/** What the sheet says on a chain. */
export function addTokenTexts({
  addressKind,
  addressHint,
  networkName,
  standard,
}: ContractTokenSpec): AddTokenTexts {
  return addressKind === 'mint'
    ? {
        subtitle: AddTokenMessages.addTokenMintSubtitle(networkName),
        fieldHint: AddTokenMessages.addTokenMintFieldHint,
        addressLabel: AddTokenMessages.addTokenMint,
        warning: AddTokenMessages.addTokenMintWarning,
        notThere: AddTokenMessages.addTokenNoMint,
        notUsable: AddTokenMessages.addTokenMintUnnamed,
        unreachable: AddTokenMessages.addTokenMintUnreachable,
      }
    : {
        subtitle: AddTokenMessages.addTokenSubtitle(networkName),
        fieldHint: AddTokenMessages.addTokenFieldHint(addressHint),
        addressLabel: AddTokenMessages.addTokenContract,
        warning: AddTokenMessages.addTokenWarning,
        notThere: AddTokenMessages.addTokenNoContract,
        notUsable: AddTokenMessages.addTokenNotAToken(standard),
        unreachable: AddTokenMessages.addTokenUnreachable,
      };
}
