// Answers one question to the system's keyring and ends. It is a process of its own because the library
// talks to the keyring synchronously: one that hangs can be ended, and the host never waits with it.
import { text } from 'node:stream/consumers';

/** @type {{ service: string, account: string, secret: string | null }} */
const { service, account, secret } = JSON.parse(await text(process.stdin));

try {
  const { Entry } = await import('@napi-rs/keyring');
  // Without this choice the library falls back to the kernel's keyring, which is empty after a restart of
  // the machine: the key, and with it the user's money, would be gone.
  const entry = new Entry(service, account, { linux: { store: 'secret-service' } });
  if (secret !== null) {
    entry.setPassword(secret);
  }
  const kept = entry.getPassword();
  process.stdout.write(kept === null ? 'absent' : `secret ${kept}`);
} catch (error) {
  const { code, message } = /** @type {NodeJS.ErrnoException} */ (error);
  process.stdout.write(`error ${code}: ${message}`);
}
