/*
 * Lets the person tick the wallets that are to get a decoy and then confirm. All it shows comes
 * from the setup state, and taps go back through the actions, so a toggle is seen once the cubit
 * has sent out a new state. A failed creation leads back here with a note on top, which goes with
 * the next toggle.
 */
import { ZareriCtaButton } from '#/design_system/controls/zareri_cta_button';
import { StepFrame } from '#/design_system/steps/step_frame';
import styles from '#/design_system/steps/step_text.module.css';
import { SettingsSection } from '#/design_system/surfaces/settings_section';
import { DuressMessages } from '#/l10n/duress_messages';
import { DuressSetupMessages } from '#/l10n/duress_setup_messages';
import { DuressNote } from '../parts/duress_note';
import { DuressWalletChoice } from '../parts/duress_wallet_choice';
import type { DuressSetupActions } from './duress_setup_actions';
import type { DuressSetupState } from './duress_setup_state';
import { setupPosition } from './setup_position';

interface DecoysStepProps {
  readonly state: DuressSetupState;
  readonly actions: DuressSetupActions;
}

export function DecoysStep({ state, actions }: DecoysStepProps) {
  const { wallets, selected, picked, failed } = state;
  // With nothing picked the button gets no handler and its label asks for a pick. The cubit checks
  // the same condition in confirmDecoys.
  const isAnyPicked = picked.length > 0;
  // With three wallets and two of them ticked, the button's text is given 2, and the last note
  // shows because 2 is less than 3. Ticking the third removes that note.
  return (
    <StepFrame
      title={DuressMessages.decoyWallets}
      onBack={actions.back}
      position={setupPosition(state)}
      actions={
        <ZareriCtaButton
          label={isAnyPicked ? DuressMessages.duressDecoysCta(picked.length) : DuressSetupMessages.pickOne}
          viewKey="duress_decoys_cta"
          onPressed={isAnyPicked ? actions.confirmDecoys : undefined}
        />
      }
    >
      <p className={styles.text}>{DuressSetupMessages.decoys}</p>
      {failed && (
        <DuressNote text={DuressSetupMessages.notCreated} tone="destructive" viewKey="duress_create_failed" />
      )}
      <SettingsSection>
        {wallets.map((wallet) => (
          <DuressWalletChoice
            key={wallet.id}
            coin={wallet.coin}
            title={wallet.displayName}
            subtitle={DuressMessages.startsEmpty(wallet.coin.displayName)}
            isSelected={selected.has(wallet.id)}
            viewKey={`duress_mirror_${wallet.id}`}
            onToggle={() => actions.toggleWallet(wallet.id)}
          />
        ))}
      </SettingsSection>
      <DuressNote text={DuressSetupMessages.fundLater} />
      {picked.length < wallets.length && (
        <DuressNote text={DuressSetupMessages.untickedStay} viewKey="duress_unticked_note" />
      )}
    </StepFrame>
  );
}
