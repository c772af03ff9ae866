/*
 * Picks the view for the step that a claim is at and connects its buttons to the actions. It keeps
 * no state of its own: a press calls an action, the controller emits a new state, and that comes
 * back as a property. Pending has no way on, since its end comes with the state.
 */
import type { AliasController } from './alias_controller';
import type { AliasState } from './alias_state';
import { ClaimStep } from './claim_step';
import { ConfirmStep } from './confirm_step';
import { DoneStep } from './done_step';
import { PendingStep } from './pending_step';
import { UnclearStep } from './unclear_step';

interface AliasFlowContentProps {
  readonly state: AliasState;
  /** What the alias will stand for. */
  readonly address: string;
  /**
   * Narrowed to what the steps call, so samples can pass a plain object.
   */
  readonly actions: Pick<AliasController, 'inputChanged' | 'continueToConfirm' | 'back' | 'register'>;
  readonly onDone: () => void;
}

export function AliasFlowContent({ state, address, actions, onDone }: AliasFlowContentProps) {
  const { flow, input, message } = state;
  switch (flow) {
    case 'none':
      return null;
    case 'claim':
      return (
        <ClaimStep
          state={state}
          onInput={(text) => actions.inputChanged(text)}
          onContinue={() => actions.continueToConfirm()}
        />
      );
    case 'confirm':
      return (
        <ConfirmStep
          state={state}
          address={address}
          onBack={() => actions.back()}
          onRegister={() => void actions.register()}
        />
      );
    case 'pending':
      return <PendingStep alias={input} />;
    case 'unclear':
      return <UnclearStep alias={input} message={message} onDone={onDone} />;
    case 'done':
      return <DoneStep alias={input} onDone={onDone} />;
  }
}
