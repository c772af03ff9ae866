/*
 * Chooses what fills the page: a wait, the PIN entry, an error or the offers. The choice follows
 * from the bloc's state and from the first PIN, which is kept here and handed back with the
 * confirmation. The order of the checks in `body` matters, as each relies on the earlier ones
 * having ruled out their cases.
 */
import { type ReactNode, useState } from 'react';
import { StepAppBar } from '#/design_system/steps/step_app_bar';
import { GlassScaffold } from '#/design_system/surfaces/glass_scaffold';
import { ErrorView } from '#/design_system/views/error_view';
import { AddWalletMessages } from '#/l10n/add_wallet_messages';
import { usePopScope } from '#/toolkit/navigation/use_pop_scope';
import { CreatePinStep } from './create_pin_step';
import type { CreateWalletState } from './create_wallet_state';
import { CreatingWalletOverlay } from './creating_wallet_overlay';
import { WaitingStep } from './waiting_step';

interface CreateWalletViewProps {
  readonly state: CreateWalletState;
  /** Leaves the page below in sight for as long as there is nothing to ask. */
  readonly inPlace: boolean;
  /** What is offered after the first wallet. */
  readonly offer: ReactNode;
  readonly onPinChosen: (pin: string) => void;
  readonly onPinConfirmed: (pin: string, confirmation: string) => void;
  readonly onRetry: () => void;
  readonly onBack: () => void;
}

export function CreateWalletView({
  state: { status, errorMessage, skipBiometric },
  inPlace,
  offer,
  onPinChosen,
  onPinConfirmed,
  onRetry,
  onBack,
}: CreateWalletViewProps) {
  // Stays through a refused confirmation, so the user repeats only the second entry and needn't
  // choose anew.
  const [firstPin, setFirstPin] = useState<string | null>(null);
  const isAsking = status === 'pin' || status === 'failure';
  const stepBack = () => setFirstPin(null);
  // Going back leaves the page while initializing or at the first entry. At the confirmation it
  // returns to the first entry, and while a wallet is being made it does nothing.
  usePopScope(status === 'initializing' || (isAsking && firstPin === null), () => isAsking && stepBack());

  // Without a PIN to choose, "generating" and "created" count as waiting too, since the page is
  // left right after.
  const isWaiting = status === 'initializing' || status === 'locked' || (skipBiometric && !isAsking);
  if (isWaiting && inPlace) {
    return <CreatingWalletOverlay />;
  }
  const body = () => {
    if (isWaiting) {
      return <WaitingStep />;
    }
    if (status === 'created') {
      return offer;
    }
    // Waiting is ruled out by now, so this is the failure of a start. Where a PIN was chosen, the
    // failure shows in the PIN step instead.
    if (skipBiometric) {
      return (
        <ErrorView title={AddWalletMessages.notCreated} message={errorMessage ?? ''} onRetry={onRetry} />
      );
    }
    return (
      <CreatePinStep
        firstPin={firstPin}
        errorMessage={errorMessage}
        busyLabel={status === 'generating' ? AddWalletMessages.creating : null}
        onChosen={(pin) => {
          setFirstPin(pin);
          onPinChosen(pin);
        }}
        onConfirmed={onPinConfirmed}
      />
    );
  };
  // The arrow follows the same rule as the pop scope above, and is gone when nothing can be asked.
  return (
    <GlassScaffold appBar={<StepAppBar onBack={isAsking ? (firstPin === null ? onBack : stepBack) : null} />}>
      {body()}
    </GlassScaffold>
  );
}
