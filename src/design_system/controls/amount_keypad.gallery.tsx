/*
 * Shows two keypads: one edits an amount held in state, the other offers no decimals and ignores
 * its keys.
 */
import { useState } from 'react';
import { applyKeypadKey } from '#/core/money/keypad_input';
import { Sample, Samples } from '../gallery/samples';
import { AmountKeypad } from './amount_keypad';

export default function Keypad() {
  // Keys are applied to the latest text, so quick presses build on one another. Empty text is
  // shown as 0 but stays empty in the state.
  const [amount, setAmount] = useState('12.5');
  return (
    <Samples>
      <p className="display-large" style={{ overflowWrap: 'anywhere', textAlign: 'center' }}>
        {amount || '0'}
      </p>
      <AmountKeypad
        allowDecimal
        decimalLabel="Decimal point"
        deleteLabel="Delete"
        onKey={(key) => setAmount((text) => applyKeypadKey(text, key, 8))}
      />
      <Sample title="Whole amounts only">
        <AmountKeypad
          allowDecimal={false}
          decimalLabel="Decimal point"
          deleteLabel="Delete"
          onKey={() => {}}
        />
      </Sample>
    </Samples>
  );
}
