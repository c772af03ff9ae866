/*
 * Runs the real wiring with a fake device and fake HTTP, to see which profile's preferences an
 * answer ends up in. The bloc is made while one profile is active, and the other becomes active
 * before the answer is there.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { DirectDepositStore } from '#/core/direct_deposit/direct_deposit_store';
import { ActiveProfile, activeProfileToken } from '#/core/profile/active_profile';
import { ProfileId } from '#/core/profile/profile_id';
import { ProfilePreferences, profilePreferencesToken } from '#/core/profile/profile_preferences';
import { deviceToken } from '#/platform/device';
import { createFakeDevice } from '#/platform/fake_device';
import { FakeHttp } from '#/platform/http/fake_http';
import { sl } from '#/toolkit/locator';
import { initDirectDepositDependencies } from './injection_container';
import { directDepositBlocToken } from './presentation/direct_deposit_bloc';
import { DirectDepositEnableRequested, DirectDepositStarted } from './presentation/direct_deposit_event';

// The locator is shared, so what one test registers would otherwise remain for the next.
afterEach(() => sl.reset());

test('a late answer is stored for the profile that asked', async () => {
  const device = createFakeDevice();
  const decoy = '0123456789ab';
  const loaded = new ActiveProfile();
  const preferences = new ProfilePreferences(device.preferences, () => loaded.id);
  // This one body answers all requests. It names no addresses, yet the account it gives is enough
  // to reach "enabled".
  const http = new FakeHttp(() => ({ body: '{"up":true}' }));
  sl.registerSingleton(deviceToken, { ...device, http: http.clients });
  sl.registerSingleton(profilePreferencesToken, preferences);
  sl.registerSingleton(activeProfileToken, loaded);
  initDirectDepositDependencies();
  const bloc = sl.get(directDepositBlocToken);
  bloc.add(new DirectDepositStarted({ zanoAddress: 'Zx', label: 'App' }));
  bloc.add(new DirectDepositEnableRequested());
  // No await comes before this line, so the switch happens while the request is still under way.
  loaded.id = decoy;
  await vi.waitFor(() => expect(bloc.state.phase).toBe('enabled'));
  bloc.close();
  const storeOf = (profile: ProfileId) => new DirectDepositStore(preferences.view(profile));
  // The first profile has it enabled, and nothing was written for the decoy.
  expect([storeOf(ProfileId.real).isEnabled('Zx'), storeOf(decoy).stored]).toEqual([true, {}]);
});
