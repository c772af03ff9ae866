// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { FakeHttp, type FakeResponse } from '#/platform/http/fake_http';
import { BookmarkMetadata } from './bookmark_metadata';
import { BookmarkMetadataFetcher } from './bookmark_metadata_fetcher';
import { BookmarkMetadataParser } from './bookmark_metadata_parser';
import { readLivePageMetadata } from './read_live_page_metadata';

/**
 * Relative addresses start from here: 'c.png' means /a/c.png, while '/b.png' means /b.png.
 */
const page = 'https://shop.test/a/b';
const parse = (html: string) => BookmarkMetadataParser.parse(html, page);
const html = { 'content-type': 'text/html; charset=utf-8' };
/**
 * One tag is enough to tell whether a page was parsed, as a name alone makes the metadata
 * non-empty.
 */
const named = (name: string) => `<meta property="og:site_name" content="${name}">`;

test('name and description come from the head, without what hides or turns text', () => {
  // The property matches after trimming and lowercasing, and beats application-name although it
  // comes later. The line feed turns into a space, the direction mark and the zero-width space
  // vanish, and 200 letters become 159 and an ellipsis.
  const { name, description } = parse(`
    <head><title>No name</title>
    <meta name="application-name" content="App">
    <meta property=" OG:site_name " content=" The&#10;\u202eshop&#x200b; ">
    <meta name="description" content="${'é'.repeat(200)}"></head>
    <body>${named('Fake')}`);
  expect([name, description]).toEqual(['The shop', `${'é'.repeat(159)}…`]);
  // A tag in the body doesn't count, since the parser cuts the text before it.
  expect(parse(`<body>${named('Fake')}`).isEmpty).toBe(true);
});

// In order: the largest of several sizes counts, so 192 beats 32; a touch icon beats a larger
// plain one; without sizes it counts as 180, above 120; the earlier link wins a tie; a base
// address is followed. Drawings, mask icons, http and data addresses are not taken.
test.each([
  ['<link rel=icon href=a.png sizes="32x32"><link rel=icon href=/b.png sizes="16x16 192X192">', '/b.png'],
  ['<link rel=icon href=b.png sizes=512x512><link rel="apple-touch-icon" href=c.png>', '/a/c.png'],
  ['<link rel=apple-touch-icon href=a sizes=120x120><link rel=apple-touch-icon href=b>', '/a/b'],
  ['<link rel="shortcut icon" href=1.ico><link rel=icon href=2.ico>', '/a/1.ico'],
  ['<base href="/base/"><link rel=icon href=i.png>', '/base/i.png'],
  ['<link rel=icon href=a.svg><link rel=icon type=image/svg+xml href=b><link rel=mask-icon href=c>', null],
  ['<link rel=icon href="http://shop.test/a.png"><link rel=icon href="data:image/png,">', null],
])('of the icons %s the best is %s', (links, path) => {
  expect(parse(links).iconUrl).toBe(path && `https://shop.test${path}`);
});

/**
 * Returns the requested addresses too, which tells a page that was never asked from one that had
 * nothing to say.
 */
async function fetch(url: string, answer: (url: string) => FakeResponse) {
  const http = new FakeHttp((request) => answer(request.url));
  const metadata = await new BookmarkMetadataFetcher(http.clients).fetch(url);
  return { name: metadata.name, asked: http.requests.map((request) => request.url) };
}

test.each([
  'http://shop.test/',
  'https://shop/',
  'https://10.0.0.1/',
  'https://0x0a000001/',
  'https://[2001:db8::1]/',
  'https://printer.local/',
  'https://router.local./',
  'https://a.home.arpa/',
  'not an address',
])('%s is never asked, nor followed to', async (url) => {
  const answer = () => ({ status: 302, headers: { location: url } });
  expect(await fetch(url, answer)).toEqual({ name: '', asked: [] });
  // As a redirect target, 'not an address' would be a relative path on shop.test and be followed,
  // so only full addresses are tried.
  if (url.includes(':')) {
    expect((await fetch(page, answer)).asked).toEqual([page]);
  }
});

// Six requests are the limit: five redirects leave one for the page, six leave none.
test.each([
  [5, 'Shop', 6],
  [6, '', 6],
])('after %i redirects the page is "%s"', async (redirects, name, requests) => {
  const result = await fetch('https://shop.test/0', (url) => {
    // The path is the step: /0 redirects to '1', relative to the current address, until the step
    // equals the number of redirects.
    const step = Number(url.split('/').at(-1));
    return step < redirects
      ? { status: 307, headers: { location: `${step + 1}` } }
      : { headers: html, body: named('Shop') };
  });
  expect([result.name, result.asked.length]).toEqual([name, requests]);
});

// Only a successful answer with an HTML type is parsed. The long page has its name at the start,
// within the part that is read. In the last two rows é is the single byte 0xe9, which is a letter
// in the declared latin1 but broken in utf-8.
test.each([
  ['an error', { status: 404, headers: html, body: named('Shop') }, ''],
  ['something else', { headers: { 'content-type': 'application/json' }, body: named('Shop') }, ''],
  ['no type', { body: named('Shop') }, ''],
  ['a long page', { headers: html, body: `${named('Shop')}</head>${'x'.repeat(300_000)}` }, 'Shop'],
  [
    'old letters',
    {
      headers: { 'content-type': 'text/html;charset="ISO-8859-1"' },
      body: Uint8Array.from(named('Caf\u00e9'), (letter) => letter.charCodeAt(0)),
    },
    'Café',
  ],
  [
    'broken letters',
    { headers: html, body: Uint8Array.from(named('\u00e9'), (l) => l.charCodeAt(0)) },
    '\ufffd',
  ],
])('a server that answers with %s', async (_, answer, name) => {
  expect((await fetch(page, () => answer)).name).toBe(name);
});

test('an open page is read as it is, if it has anything to say', async () => {
  expect(await readLivePageMetadata(async () => named('Shop'), page)).toEqual(
    BookmarkMetadata.empty.copyWith({ name: 'Shop' }),
  );
  // No text, a value that is no string, and tags without name, description or icon all give null.
  for (const value of ['', 5, '<meta charset=utf-8>']) {
    expect(await readLivePageMetadata(async () => value, page)).toBeNull();
  }
  expect(await readLivePageMetadata(() => Promise.reject(new Error('gone')), page)).toBeNull();
});
