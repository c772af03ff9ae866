/*
 * Writes one rising number under three names into the folder given as argument. A round starts
 * only when all three writes of the last have resolved, and a rejected write ends the loop.
 */
import type { HostEnvironment, PageSession } from '../services/host_service';
import { createPreferencesService } from '../storage/preferences_service';
import { createSecretStoreService } from '../storage/secret_store_service';

// Counts up in preferences and secrets until it is killed, and prints each number that was acknowledged.
const environment: HostEnvironment = {
  projectFolder: '',
  dataFolder: process.argv[2] ?? '',
  log: { info: () => {}, warn: (text) => console.info(`log ${text}`) },
  controls: { on: () => {} },
};
const session: PageSession = { emit: () => {}, onEnd: () => {} };
const preferences = createPreferencesService(environment).connect(session);
const secrets = createSecretStoreService(environment).connect(session);

const first = (await preferences.load()).get('first');
// Goes on above what an earlier run stored: 41 leads to 42, an empty folder to 1.
for (let count = Number(first?.value ?? 0) + 1; ; count++) {
  const acknowledge = (name: string) => () => console.info(`${name} ${count}`);
  // `first` must be called before `second`: the crash test checks that order on the disk.
  await Promise.all([
    preferences.write('first', { kind: 'int', value: count }).then(acknowledge('first')),
    preferences.write('second', { kind: 'int', value: count }).then(acknowledge('second')),
    secrets.write('secret', String(count)).then(acknowledge('secret')),
  ]);
}
