/*
 * Plays through choosing a PIN in two steps, the second of which compares with the first. The two
 * bodies have different keys, so React mounts a new one for each step and no typed digits are
 * carried over.
 */
import { useState } from 'react';
import { PinCodeBody } from './pin_code_body';

/** Any PIN is confirmed by typing it again. */
export default function ChoosingPin() {
  const [first, setFirst] = useState<string | null>(null);
  const [mistakes, setMistakes] = useState(0);
  // A match leads back to the first step; a mismatch stays here and raises the count, which turns
  // the subtitle into an error.
  const confirm = (pin: string) => (pin === first ? setFirst(null) : setMistakes((count) => count + 1));
  return first === null ? (
    <PinCodeBody
      key="set"
      title="Create your PIN"
      subtitle="You’ll use it to unlock the app on this device."
      onCompleted={(pin) => {
        setFirst(pin);
        setMistakes(0);
      }}
    />
  ) : (
    <PinCodeBody
      key="confirm"
      title="Confirm your PIN"
      subtitle={mistakes ? 'PINs do not match' : 'Enter the same six digits again.'}
      isError={mistakes > 0}
      error={mistakes > 0}
      onCompleted={confirm}
    />
  );
}
