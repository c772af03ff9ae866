/*
 * Lays out the entry of an amount: the banner, the amount panel and the terms above, the keypad
 * and the continue bar docked below. It holds no state of its own; keys and pastes go to the
 * callbacks, while the maximum and continuing become events through add. While opening is true the
 * content and the keypad are inert and the bar is told that it is busy.
 */
import type { KeypadKey } from '#/core/money/keypad_input';
import { AmountKeypad } from '#/design_system/controls/amount_keypad';
import { guardTaps } from '#/design_system/controls/guard_taps';
import { SendCtaBar } from '#/design_system/payment/send_cta_bar';
import { SendDockPanel } from '#/design_system/payment/send_dock_panel';
import { speak } from '#/design_system/views/speak';
import { MoonPayTerms } from '#/features/swap/presentation/review/moon_pay_terms';
import { RampMessages } from '#/l10n/ramp_messages';
import { OrderBanner } from '../parts/order_banner';
import type { RampScreenProps } from '../ramp_screen_props';
import { RampContinuePressed, RampMaxRequested } from '../state/ramp_event';
import type { RampState } from '../state/ramp_state';
import { RampAmountPanel } from './ramp_amount_panel';
import styles from './ramp_form.module.css';

export interface RampFormActions {
  readonly onPickAsset: () => void;
  readonly onPaste: () => void;
  readonly onKey: (key: KeypadKey) => void;
}

/** How much is bought or sold. */
export function RampForm({ state, add, onPickAsset, onPaste, onKey }: RampScreenProps & RampFormActions) {
  // With amountDecimals at 0 the keypad is told to allow no decimal point. A single offered asset
  // withholds onPickAsset, which turns the pill into a plain label.
  const { amountDecimals, canContinue, offeredAssets, opening } = state;
  // Shared by the bar and the keypad's enter key, so neither can continue when the other can't.
  // When it is undefined, enter speaks the bar's label instead.
  const goOn = canContinue ? () => add(new RampContinuePressed()) : undefined;
  const label = continueLabel(state);
  return (
    <div className={styles.form}>
      {/* A banner that arrives moves all below it. */}
      <div ref={guardTaps} className={styles.content} inert={opening}>
        <OrderBanner state={state} add={add} />
        <RampAmountPanel
          state={state}
          onPickAsset={offeredAssets.length > 1 ? onPickAsset : undefined}
          onMax={() => add(new RampMaxRequested())}
          onPaste={onPaste}
        />
        <MoonPayTerms
          owner="Ramp"
          text={RampMessages.terms}
          linkText={RampMessages.termsLink}
          page="terms_of_use"
          viewKey="ramp_moonpay_terms"
        />
      </div>
      <div className={styles.dock} data-lower-bar>
        <div inert={opening}>
          <AmountKeypad
            allowDecimal={amountDecimals > 0}
            decimalLabel={RampMessages.decimalPoint}
            deleteLabel={RampMessages.deleteDigit}
            onKey={onKey}
            onEnter={goOn ?? (() => speak(label))}
            onPaste={onPaste}
          />
        </div>
        <SendCtaBar
          label={label}
          onPressed={goOn}
          busy={opening}
          backdrop={SendDockPanel.surface}
          padding="6px 20px 8px"
          viewKey="ramp_continue"
        />
      </div>
    </div>
  );
}

/**
 * There is no default case: with strict null checks, a new amountIssue without a label here fails
 * to compile instead of returning undefined.
 */
function continueLabel({ amountIssue, selected }: RampState): string {
  switch (amountIssue) {
    case null:
      return RampMessages.continue;
    case 'empty':
      return RampMessages.enterAmount;
    case 'belowMin':
      return RampMessages.belowMinimum;
    case 'aboveMax':
      return RampMessages.aboveMaximum;
    case 'overBalance':
      return RampMessages.notEnough(selected?.ticker ?? '');
  }
}
