import type { BiometricKind } from '#/core/security/biometric_auth';
import { DuressMessages } from '#/l10n/duress_messages';

/** What the biometric unlock is called in running text. */
export function duressBiometricName(kind: BiometricKind): string {
  return kind === 'fingerprint' ? DuressMessages.fingerprintUnlock : DuressMessages.faceId;
}

/** For a name that opens a sentence: "fingerprint unlock" → "Fingerprint unlock" */
export function duressSentenceStart(text: string): string {
  return text.charAt(0).toUpperCase() + text.slice(1);
}
