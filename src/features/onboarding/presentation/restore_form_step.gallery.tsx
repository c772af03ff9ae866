/*
 * Shows the restore form by itself, in a fixed state of a failed Zcash restore. What is typed is
 * kept in local state, so the fields work, while the back and restore buttons lead nowhere.
 */
import { useState } from 'react';
import { CoinType } from '#/core/coins/coin_type';
import { StepAppBar } from '#/design_system/steps/step_app_bar';
import { GlassScaffold } from '#/design_system/surfaces/glass_scaffold';
import { RestoreFormStep } from './restore_form_step';
import { emptyRestoreInput } from './restore_input';
import { RestoreWalletState } from './restore_wallet_state';

/**
 * The message given here isn't shown: for "failure" the form picks its text by the kind.
 */
const state = RestoreWalletState.initial(CoinType.zcash).rejected('failure', '', 'other');

/** The chain with the longest form, after a try that failed. */
export default function Restoring() {
  const [input, setInput] = useState(emptyRestoreInput);
  return (
    <GlassScaffold safeArea appBar={<StepAppBar onBack={() => {}} />}>
      <RestoreFormStep
        state={state}
        input={input}
        onChanged={(changes) => setInput({ ...input, ...changes })}
        onNext={() => {}}
      />
    </GlassScaffold>
  );
}
