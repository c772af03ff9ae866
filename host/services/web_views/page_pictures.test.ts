import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { PagePictures } from './page_pictures';

const size = { width: 360, height: 728 };
let orders: string[];
let sent: string[];
let pictures: PagePictures;

beforeEach(() => {
  vi.useFakeTimers();
  orders = [];
  sent = [];
  pictures = new PagePictures(
    (method) => orders.push(method),
    (bytes) => sent.push(Buffer.from(bytes).toString()),
  );
  pictures.show(size);
});

afterEach(() => {
  pictures.end();
  vi.useRealTimers();
});

function take(name: string, timestamp: number): void {
  const metadata = { deviceWidth: 360, deviceHeight: 728, pageScaleFactor: 1, timestamp };
  pictures.take({ data: Buffer.from(name).toString('base64'), metadata }, true);
  pictures.drawn();
}

test('a picture that comes late takes no newer one’s place', () => {
  const now = Date.now() / 1000;
  take('new', now);
  take('old', now - 0.02);
  take('newer', now + 0.02);
  // Somebody has set the clock.
  take('an hour ago', now - 3_600);
  take('newest', now - 3_599);
  expect(sent).toEqual(['new', 'newer', 'an hour ago', 'newest']);
});

test('a page that stands still is drawn once more when its last picture was left out', () => {
  const now = Date.now() / 1000;
  take('new', now);
  orders = [];
  vi.advanceTimersByTime(1_000);
  expect(orders).toEqual([]);
  take('after a small step of the clock', now - 1);
  vi.advanceTimersByTime(200);
  expect(orders).toEqual(['Page.stopScreencast', 'Page.startScreencast']);
});

test('a page that nobody can name is never seen, whatever it is on its way to', () => {
  pictures.awaitPage(Number.POSITIVE_INFINITY);
  pictures.awaitPage();
  vi.advanceTimersByTime(1_000);
  take('of a thief', Date.now() / 1000);
  pictures.awaitPage(0);
  take('of the bank', Date.now() / 1000);
  expect(sent).toEqual(['of the bank']);
});
