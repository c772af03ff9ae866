import { vi } from 'vitest';
import { PinHasher } from '../../security/pin_hasher';

/** PINs are checked as ever, without the second that a hash takes. Until the mocks are restored. */
export function hashQuickly(): void {
  vi.spyOn(PinHasher.prototype, 'hash').mockImplementation(async (pin) => `record of ${pin}`);
  vi.spyOn(PinHasher.prototype, 'verify').mockImplementation(
    async (pin, record) => record === `record of ${pin}`,
  );
}
