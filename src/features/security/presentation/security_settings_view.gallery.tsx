/*
 * Shows the security settings view in its main situations, one below the other, without a bloc.
 * Only the biometric switch does something, through local state.
 */
import { useState } from 'react';
import { SecuritySettingsView } from './security_settings_view';

const press = () => {};

export default function SecuritySettings() {
  // Shared by both fingerprint samples: switching the first also changes what the second shows,
  // though the second can't be switched itself.
  const [isEnabled, setEnabled] = useState(true);
  const fingerprint = { biometricKind: 'fingerprint', biometricEnabled: isEnabled } as const;
  const states = {
    'unlocked with the PIN': { ...fingerprint, canChangeUnlock: true },
    'unlocked without it': { ...fingerprint, canChangeUnlock: false },
    'no sensor': { biometricKind: 'none', biometricEnabled: false, canChangeUnlock: true },
  } as const;
  return Object.entries(states).map(([title, state]) => (
    <div key={title} style={{ height: '100%' }}>
      <SecuritySettingsView {...state} onBack={press} onBiometrics={setEnabled} onChangePin={press} />
    </div>
  ));
}
