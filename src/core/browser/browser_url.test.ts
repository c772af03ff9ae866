import { expect, test } from 'vitest';
import { BrowserUrl } from './browser_url';

test.each([
  ['  Example.com ', 'https://example.com/'],
  ['//example.com', 'https://example.com/'],
  ['HTTP://Example.COM:8080/a?b=c#d', 'http://example.com:8080/a?b=c#d'],
  ['https://me:word@example.com/', 'https://me:word@example.com/'],
  ['localhost:3000', 'https://localhost:3000/'],
  ['http://[::1]:80/a', 'http://[::1]/a'],
  ['', null],
  ['///', null],
  ['https://', null],
  ['https:///example.com', null],
  ['https://?a.com', null],
  ['word', null],
  ['123', null],
  ['two words.com', null],
  ['ftp://example.com', null],
  ['javascript://example.com/%0aalert(1)', null],
  ['javascript:alert(1)', null],
  ['example.com/?to=https://a.com', null],
])('"%s" is the address %s', (text, address) => {
  expect(BrowserUrl.normalize(text)?.href ?? null).toBe(address);
});

test.each([
  ['https://example.com', true],
  ['http://localhost:3000', true],
  ['http://127.0.0.1', true],
  ['http://[::1]:8080', true],
  ['http://example.com', false],
  ['http://localhost.example.com', false],
  ['http://192.168.0.1', false],
])('pages of %s may connect: %s', (address, mayConnect) => {
  expect(BrowserUrl.isBridgeEligible(new URL(address))).toBe(mayConnect);
});

test.each([
  ['https://me@example.com:8080/a', 'example.com'],
  ['blob:https://example.com/5b3f', 'example.com'],
  ['blob:null/5b3f', ''],
  ['two words', 'two words'],
])('who is behind %s: "%s"', (text, host) => {
  expect(BrowserUrl.hostOf(text)).toBe(host);
});
