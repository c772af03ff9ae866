// @vitest-environment happy-dom
import { act, renderHook } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { ok } from '#/core/error/result';
import { useRestoredWallet } from './use_restored_wallet';

test('an app that has locked since the first restore asks for its PIN, and never says that the wallet fails', async () => {
  const exits = {
    // Would succeed if it were called, so the last check is about the call alone.
    mayCloseWallet: async () => true,
    openWallet: vi.fn(async () => ok()),
    // This answer alone sends `open` to the unlock screen.
    needsUnlock: () => true,
    unlockWallet: vi.fn(),
    finish: () => {},
    leave: () => {},
  };
  const { result } = renderHook(() => useRestoredWallet(exits, true));
  // Awaiting `act` lets `open` finish before the checks.
  await act(() => result.current.open('zano_1'));
  expect(exits.unlockWallet).toHaveBeenCalledWith('zano_1');
  expect(exits.openWallet).not.toHaveBeenCalled();
});
