/*
 * Follows one piece of news through locks and unlocks with two profiles. `tellOwner` notes the
 * loaded profile when it is called, so it has to be called before `unlock` changes the id.
 */
import { expect, test, vi } from 'vitest';
import { CoinType } from '../coins/coin_type';
import { ActiveProfile } from '../profile/active_profile';
import { FakeLifecycleWallet } from '../wallet/testing/fake_lifecycle_wallet';
import { tellOwner } from './tell_owner';
import { WalletSessionManager } from './wallet_session_manager';

test('only the owner is told, and once: neither a locked phone nor who has another PIN', () => {
  const profile = new ActiveProfile();
  const session = new WalletSessionManager();
  const show = vi.fn();
  const unlock = (id: string) => {
    profile.id = id;
    session.begin(id, FakeLifecycleWallet.opened(CoinType.tron), { unlockedWith: 'pin' });
  };
  const tell = tellOwner({ profile, session, show });
  session.lock();
  tell('It failed.');
  unlock('0123456789ab');
  session.lock();
  expect(show).not.toHaveBeenCalled();
  unlock('real');
  // The second unlock meets the conditions again, but the listener was removed before the news was
  // shown.
  unlock('real');
  expect(show.mock.calls).toEqual([['It failed.']]);
});
