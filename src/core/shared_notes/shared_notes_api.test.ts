/*
 * Checks how SharedNotesApi turns requests, statuses and damaged answers into outcomes and pages.
 * A fake HTTP client records each request and replies with whatever the variable answer yields at
 * that moment, so a test swaps it between calls. The log is captured as well, since failures have
 * to show up there.
 */
import { afterEach, beforeEach, expect, test } from 'vitest';
import { FakeHttp, type FakeResponse } from '#/platform/http/fake_http';
import { HttpFailure } from '#/platform/http/http_client';
import { AppLogger } from '../utils/logger';
import { SharedNotesApi, type SharedNotesOutcome } from './shared_notes_api';

const bucketId = 'b1'.repeat(32);
const record = { recordId: 'r', blob: 'sealed' };

let answer: () => FakeResponse;
let http: FakeHttp;
let api: SharedNotesApi;
let lines: string[];
beforeEach(() => {
  answer = () => ({});
  // The extra arrow function reads answer on each request; passing answer itself would fix the
  // first one for good.
  http = new FakeHttp(() => answer());
  api = new SharedNotesApi(http.clients, 'https://notes.example/');
  lines = [];
  AppLogger.init(({ message }) => lines.push(message));
});
afterEach(() => AppLogger.init());

/**
 * A failed pull has cursor 0 whatever since was, so a caller must look at the outcome before it
 * keeps the cursor.
 */
const noPage = (outcome: SharedNotesOutcome) => ({ outcome, records: [], cursor: 0, hasMore: false });

test('speaks to the server as other versions do', async () => {
  expect(await api.push(bucketId, [record], 'token')).toBe('ok');
  answer = () => ({ body: JSON.stringify({ records: [record], cursor: 9, hasMore: true }) });
  expect(await api.pull(bucketId, 3)).toEqual({ outcome: 'ok', records: [record], cursor: 9, hasMore: true });
  const [push, pull] = http.requests;
  expect(push).toMatchObject({
    method: 'POST',
    url: `https://notes.example/notes/${bucketId}`,
    body: '{"records":[{"recordId":"r","blob":"sealed"}]}',
    connectTimeout: 10_000,
    sendTimeout: 10_000,
    receiveTimeout: 10_000,
    largestAnswer: 1024 * 1024,
  });
  expect(push?.headers).toMatchObject({ 'x-notes-write-token': 'token', 'content-type': 'application/json' });
  expect(pull).toMatchObject({
    method: 'GET',
    url: `https://notes.example/notes/${bucketId}?since=3&limit=100`,
  });
  expect(pull?.headers).not.toHaveProperty('x-notes-write-token');
  expect(lines).toEqual([]);
});

test.each([
  [400, 'badRequest'],
  [401, 'transient'],
  [403, 'forbidden'],
  [404, 'unavailable'],
  [409, 'bucketFull'],
  [413, 'tooLarge'],
  [429, 'rateLimited'],
  [503, 'transient'],
] as const)('status %i is %s', async (status, outcome) => {
  // The body would be a valid page, which shows that the status alone decides. 401 isn't in the
  // table of refusals and falls back to transient, as 503 does.
  answer = () => ({ status, body: '{"records":[]}' });
  expect(await api.push(bucketId, [record], 'token')).toBe(outcome);
  expect(await api.pull(bucketId, 3)).toEqual(noPage(outcome));
  expect(lines).toEqual(['push', 'pull'].map((call) => `Shared notes ${call}: ${outcome} (HTTP ${status})`));
});

test('a server that is not there or talks rubbish is asked again later', async () => {
  answer = () => ({ body: '<html>' });
  expect(await api.pull(bucketId, 3)).toEqual(noPage('transient'));
  answer = () => {
    // The failure's text names the bucket; the expected log line has neither that text nor a
    // status.
    throw new HttpFailure('connectionError', `no route to /notes/${bucketId}`);
  };
  expect(await api.push(bucketId, [record], 'token')).toBe('transient');
  expect(lines).toEqual(['Shared notes pull: transient (HTTP 200)', 'Shared notes push: transient']);
});

test.each([
  [{ records: [7, { recordId: 'r' }, { recordId: 7, blob: '' }, record], cursor: 5 }, [record], 9],
  [{ records: 'none', cursor: '12', hasMore: 'true' }, [], 9],
  [{ records: [], cursor: 2 ** 53 - 1 }, [], 9],
  [{ records: [record], cursor: 1e300 }, [record], 9],
  [{}, [], 9],
])('of %j only what is right counts, and the cursor never goes back', async (body, records, cursor) => {
  answer = () => ({ body: JSON.stringify(body) });
  // Since is 9. Cursor 5 is lifted to 9 by Math.max, '12' is no number, and 1e300 is no safe
  // integer. The cursor 2 ** 53 - 1 is one, but its page has no records, so it can't move
  // anything. The string 'true' doesn't count as hasMore.
  expect(await api.pull(bucketId, 9)).toEqual({ outcome: 'ok', records, cursor, hasMore: false });
});

// The first body is one record over the limit of 100. The second has a blob of exactly 1024 * 1024
// characters, so the JSON around it takes the answer past largestAnswer.
test.each([
  ['a hundred and one records', { records: Array(101).fill(record), cursor: 101 }],
  ['a record of a megabyte', { records: [{ recordId: 'r', blob: 'A'.repeat(1024 * 1024) }], cursor: 1 }],
])('a page with %s is none', async (_name, body) => {
  answer = () => ({ body: JSON.stringify(body) });
  expect(await api.pull(bucketId, 3)).toEqual(noPage('transient'));
});

test('nothing to push, or no server, asks nobody', async () => {
  const off = new SharedNotesApi(http.clients, '');
  expect(await api.push(bucketId, [], 'token')).toBe('ok');
  // An empty push is ok even when switched off, because the records are counted before the client
  // is looked at.
  expect(await off.push(bucketId, [], 'token')).toBe('ok');
  expect(await off.push(bucketId, [record], 'token')).toBe('unavailable');
  expect(await off.pull(bucketId, 3)).toEqual(noPage('unavailable'));
  expect(http.requests).toEqual([]);
});
