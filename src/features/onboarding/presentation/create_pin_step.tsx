import { PinCodeBody } from '#/design_system/pin/pin_code_body';
import { AddWalletMessages } from '#/l10n/add_wallet_messages';

interface CreatePinStepProps {
  /** The PIN that has to be entered again; null while none is chosen. */
  readonly firstPin: string | null;
  /** Why the second entry didn't do. */
  readonly errorMessage: string | null;
  /** What is going on with the new PIN; meanwhile nothing can be typed. */
  readonly busyLabel: string | null;
  readonly onChosen: (pin: string) => void;
  readonly onConfirmed: (pin: string, confirmation: string) => void;
}

/** A new PIN is entered twice. */
export function CreatePinStep({
  firstPin,
  errorMessage,
  busyLabel,
  onChosen,
  onConfirmed,
}: CreatePinStepProps) {
  const busy = { enabled: busyLabel === null, busyLabel: busyLabel ?? undefined };
  if (firstPin === null) {
    return (
      <PinCodeBody
        key="set"
        title={AddWalletMessages.setPin}
        subtitle={AddWalletMessages.setPinBody}
        isNew
        onCompleted={onChosen}
        {...busy}
      />
    );
  }
  return (
    <PinCodeBody
      key="confirm"
      title={AddWalletMessages.confirmPin}
      subtitle={errorMessage ?? AddWalletMessages.confirmPinBody}
      isError={errorMessage !== null}
      error={errorMessage !== null}
      isNew
      onCompleted={(confirmation) => onConfirmed(firstPin, confirmation)}
      {...busy}
    />
  );
}
