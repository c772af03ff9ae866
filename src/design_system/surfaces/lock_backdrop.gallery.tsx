/*
 * Shows the backdrop with its bloom centred across and 44% down: 50 + 50 × -0.12.
 */
import { LockBackdrop } from './lock_backdrop';

export default function Lock() {
  return (
    <LockBackdrop bloomAlignment={{ x: 0, y: -0.12 }}>
      <p className="headline-medium" style={{ paddingTop: 160, textAlign: 'center' }}>
        Enter your PIN
      </p>
    </LockBackdrop>
  );
}
