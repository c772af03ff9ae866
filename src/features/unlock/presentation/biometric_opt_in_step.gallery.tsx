/*
 * Draws the opt-in step by itself, with callbacks that do nothing and a faked local
 * authentication.
 */
import { BiometricAuth, biometricAuthToken } from '#/core/security/biometric_auth';
import { GlassScaffold } from '#/design_system/surfaces/glass_scaffold';
import { FakeLocalAuth } from '#/platform/local_auth/fake_local_auth';
import { sl } from '#/toolkit/locator';
import { BiometricOptInStep } from './biometric_opt_in_step';

// The step looks this service up once it is mounted, so it must be registered by then. One that is
// already there is kept.
if (!sl.isRegistered(biometricAuthToken)) {
  sl.registerLazySingleton(biometricAuthToken, () => new BiometricAuth(new FakeLocalAuth()));
}

export default function OptIn() {
  return (
    <GlassScaffold>
      <BiometricOptInStep onEnable={() => {}} onSkip={() => {}} />
    </GlassScaffold>
  );
}
