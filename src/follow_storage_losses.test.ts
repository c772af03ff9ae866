/*
 * Drives followStorageLosses with a real Router and two waiting losses, and reads the names of the
 * open routes to see which loss is on screen.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { StorageLosses, storageLossesToken } from './core/storage/storage_losses';
import { followStorageLosses } from './follow_storage_losses';
import { sl } from './toolkit/locator';
import { Router } from './toolkit/navigation/router';

afterEach(() => sl.reset());

test('each loss is told once the app has begun, and again when a lock hid it before it was read', async () => {
  const losses = new StorageLosses();
  sl.registerSingleton(storageLossesToken, losses);
  const page = (path: string) => ({ path, name: path, build: () => null });
  const router = new Router({ routes: ['/splash', '/', '/unlock'].map(page), buildError: () => null });
  const shown = () => router.routes.map(({ spec }) => spec.name);
  const see = (...names: string[]) => vi.waitFor(() => expect(shown()).toEqual(names));

  losses.report({ title: 'Notes', message: '' });
  losses.report({ title: 'Files', message: '' });
  const stop = followStorageLosses(router);
  router.go('/splash');
  // Two losses wait already, but on the splash page none may be told.
  expect(shown()).toEqual(['/splash']);
  router.go('/');
  await vi.dynamicImportSettled();
  await see('/', 'Notes');
  router.go('/unlock');
  // The lock took the first page away unread and the location changed, so 'Notes' was not marked
  // and comes again.
  await see('/unlock', 'Notes');
  router.pop(true);
  await see('/unlock', 'Files');
  // Closed without an answer, but the location is still the one where it was shown: that marks it
  // as read, too.
  router.maybePop();
  await see('/unlock');
  expect(losses.first).toBeNull();

  stop();
  losses.report({ title: 'Later', message: '' });
  expect(shown()).toEqual(['/unlock']);
});
