import { expect, test } from 'vitest';
import { PagePictures } from './page_pictures';

test('a picture that comes late takes no newer one’s place', () => {
  const sent: string[] = [];
  const pictures = new PagePictures(
    () => {},
    (bytes) => sent.push(Buffer.from(bytes).toString()),
  );
  const size = { width: 360, height: 728 };
  const now = Date.now() / 1000;
  const take = (name: string, timestamp: number) => {
    const metadata = { deviceWidth: 360, deviceHeight: 728, pageScaleFactor: 1, timestamp };
    pictures.take({ data: Buffer.from(name).toString('base64'), metadata }, true);
    pictures.drawn();
  };
  pictures.show(size);
  take('new', now);
  take('old', now - 0.02);
  take('newer', now + 0.02);
  // Somebody has set the clock.
  take('an hour ago', now - 3_600);
  take('newest', now - 3_599);
  pictures.end();
  expect(sent).toEqual(['new', 'newer', 'an hour ago', 'newest']);
});
