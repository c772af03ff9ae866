import { execFile } from 'node:child_process';
import { fileURLToPath } from 'node:url';

/** Texts by name that the system guards with the user's login. A locked or missing keyring rejects. */
export interface Keyring {
  /** Null when the keyring answered and has no such entry. */
  read(account: string): Promise<string | null>;
  /** Resolves when the entry was read back as written. */
  write(account: string, secret: string): Promise<void>;
  /** Gives up what is still waiting for the keyring. */
  close(): void;
}

const service = 'rivevir-ovuvor';
const script = fileURLToPath(new URL('./keyring_process.js', import.meta.url));

/** The user may have to type a password before the keyring answers. */
const defaultTimeLimit = 30_000;

/** The setting RIVEVIR_KEYRING=off keeps the system's keyring out, for tests and machines without a login. */
export function createSystemKeyring(timeLimit = defaultTimeLimit): Keyring {
  const closing = new AbortController();

  async function ask(account: string, secret: string | null): Promise<string | null> {
    if (process.env.RIVEVIR_KEYRING === 'off') {
      throw new Error('it is switched off');
    }
    const answer = await run(JSON.stringify({ service, account, secret }));
    const [kind = '', text = ''] = answer.split(/ (.*)/s);
    if (kind === 'absent' || kind === 'secret') {
      return kind === 'secret' ? text : null;
    }
    throw new Error(kind === 'error' ? text : 'its process ended without an answer');
  }

  function run(question: string): Promise<string> {
    return new Promise((resolve, reject) => {
      const options = { timeout: timeLimit, killSignal: 'SIGKILL', signal: closing.signal } as const;
      const child = execFile(process.execPath, [script], options, (error, output) => {
        if (error) {
          reject(new Error(error.killed ? 'it did not answer in time' : `its process failed: ${error.code}`));
        } else {
          resolve(output);
        }
      });
      // A process that ended before it read the question is reported above.
      child.stdin?.on('error', () => {});
      child.stdin?.end(question);
    });
  }

  return {
    read: (account) => ask(account, null),
    async write(account, secret) {
      if ((await ask(account, secret)) !== secret) {
        throw new Error('it did not keep the entry');
      }
    },
    close: () => closing.abort(),
  };
}
