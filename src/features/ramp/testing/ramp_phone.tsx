/*
 * Draws the ramp screen from a given state in a box of a given height. Nothing but the keypad can
 * be answered, so the picture changes only when the caller passes another state.
 */
import type { KeypadKey } from '#/core/money/keypad_input';
import { SwapModeTabs } from '../presentation/modes/swap_mode_tabs';
import { RampScreen } from '../presentation/ramp_screen';
import type { RampState } from '../presentation/state/ramp_state';

const nothing = () => {};

interface RampPhoneProps {
  readonly state: RampState;
  readonly height: number;
  readonly onKey?: (key: KeypadKey) => void;
}

/** The screen on a phone of the gallery, for looking at. */
export function RampPhone({ state, height, onKey = nothing }: RampPhoneProps) {
  // The box is a size container named 'screen', so container queries inside measure it and not the
  // window. Its contents can't give it a height, so it needs one of its own.
  return (
    <div style={{ position: 'relative', height, margin: '0 -20px', container: 'screen / size' }}>
      <RampScreen
        state={state}
        add={nothing}
        tabs={<SwapModeTabs mode={state.flow} onChanged={nothing} />}
        onKey={onKey}
        onPaste={nothing}
        onPickAsset={nothing}
        onShowOrders={nothing}
        onLeave={nothing}
      />
    </div>
  );
}
