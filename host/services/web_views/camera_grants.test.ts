import { expect, test } from 'vitest';
import { CameraGrants } from './camera_grants';
import type { PageFrame } from './page_frames';

test('a site has the camera until the last of its documents that use it has gone', async () => {
  const changes: string[] = [];
  const grants = new CameraGrants(async (origin, setting) => changes.push(`${origin} ${setting}`));
  const frame = (number: number) => ({ number }) as PageFrame;
  const [page, window, other] = [frame(1), frame(2), frame(3)];
  await grants.give('https://a.test', page);
  await grants.give('https://a.test', window);
  grants.takeBack(other);
  grants.takeBack(page);
  expect(changes).toEqual(['https://a.test granted', 'https://a.test granted']);
  grants.takeBack(window);
  grants.takeBack(window);
  expect(changes.slice(2)).toEqual(['https://a.test prompt']);
});
