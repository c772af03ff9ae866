import { expect, test } from 'vitest';
import { readSettings } from './settings';

test('flags for the browser of web pages are told apart, though they have blanks in them', () => {
  const flags = [
    '--host-resolver-rules=MAP *.a.test:443 127.0.0.1:1,MAP b.test:443 127.0.0.1:1',
    '--mute-audio',
  ];
  const { webFlags } = readSettings({ RIVEVIR_WEB_FLAGS: ` ${flags.join(' ')}\n` });
  expect(webFlags).toEqual(flags);
  expect(readSettings({}).webFlags).toEqual([]);
});
