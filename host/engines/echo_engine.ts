import { once } from 'node:events';
import { writeFile } from 'node:fs/promises';
import { setTimeout as wait } from 'node:timers/promises';
import { DatabaseError } from '#/platform/databases/databases';
import { openSocket } from '../services/network/open_socket';
import type { CreateEngine } from './engine';

/** Does what real engines do to their callers, for tests. */
export const createEchoEngine: CreateEngine = (context) => {
  const parked = new Map<string, (value: unknown) => void>();
  let { settings } = context;
  return {
    methods: {
      echo: (value: unknown) => value,
      echoLater: (value: unknown, milliseconds: number) => wait(milliseconds, value),
      park: (name: string) => new Promise((resolve) => parked.set(name, resolve)),
      free: (name: string, value: unknown) => parked.get(name)?.(value),
      fail() {
        throw new DatabaseError('Full', 'no room');
      },
      failUnnoticed() {
        void Promise.reject(new RangeError('the seed is "abandon"'));
      },
      crash() {
        setImmediate(() => {
          throw new RangeError('the seed is "abandon"');
        });
        return new Promise(() => {});
      },
      block() {
        for (;;);
      },
      emit: (name: string, value: unknown) => context.emit(name, value),
      describeProcess: () => ({ pid: process.pid, environment: process.env, values: process.argv.slice(2) }),
      settings: () => settings,
      async holdConnection(port: number) {
        const { signal } = new AbortController();
        const target = { host: '127.0.0.1', port, tls: false, family: null, timeout: null, signal };
        await once(await openSocket(target), 'close');
      },
    },
    configure(changed) {
      settings = changed;
    },
    close: () => writeFile(context.resolvePath('/support/echo'), 'closed'),
  };
};
