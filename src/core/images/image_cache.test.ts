import { expect, test } from 'vitest';
import { FakeFileSystem } from '#/platform/files/fake_file_system';
import { FakeHttp } from '#/platform/http/fake_http';
import { HttpFailure } from '#/platform/http/http_client';
import { ImageCache } from './image_cache';

const picture = { headers: { 'content-type': 'image/png' }, body: new Uint8Array([1, 2, 3]) };
const url = 'https://logos.example/a.png';

function server(...answers: (typeof picture | { status: number } | HttpFailure)[]) {
  return new FakeHttp(() => {
    const answer = answers.shift();
    if (!answer || answer instanceof Error) {
      throw answer ?? new Error('Not expected');
    }
    return answer;
  });
}

test('a picture is fetched once, also for the next start of the app', async () => {
  const files = new FakeFileSystem(Date.now);
  const http = server(picture);
  const images = new ImageCache({ http: http.clients, files });
  expect(images.loaded(url)).toBeNull();
  const [address, same] = await Promise.all([images.load(url), images.load(url)]);
  expect([same, images.loaded(url)]).toEqual([address, address]);

  // Installed apps look for it under this name.
  const name = '3c5d7808dacea7ab6ee47011267c17f2ad3fe6ad481433a3853769f7409f2950';
  expect((await files.list(`${files.folders.temporary}/images`)).map((file) => file.name)).toEqual([name]);
  const later = new ImageCache({ http: http.clients, files });
  expect(await later.load(url)).toMatch(/^blob:/);
  expect(http.requests).toHaveLength(1);
});

test.each([
  ['has no such picture', { status: 404 }, null, 1],
  ['answers with something else', { ...picture, headers: { 'content-type': 'text/html' } }, null, 1],
  ["can't be reached", new HttpFailure('connectionError', 'no route'), /^blob:/, 2],
])('a server that %s', async (_, answer, second, requests) => {
  const http = server(answer, picture);
  const images = new ImageCache({ http: http.clients, files: new FakeFileSystem(Date.now) });
  expect(await images.load(url)).toBeNull();
  const again = await images.load(url);
  expect(second ? second.test(`${again}`) : again === null).toBe(true);
  expect(http.requests).toHaveLength(requests);
});

test('when all are forgotten, nothing is left of those that were on their way either', async () => {
  const files = new FakeFileSystem(Date.now);
  const http = server(picture, picture, picture);
  const images = new ImageCache({ http: http.clients, files });
  const address = `${await images.load(url)}`;
  const late = images.load(`${url}?2`);
  await images.clear();
  expect([images.loaded(url), await late, images.loaded(`${url}?2`)]).toEqual([null, null, null]);
  await expect(fetch(address)).rejects.toThrow();
  expect(await files.list(`${files.folders.temporary}/images`)).toEqual([]);

  expect(await images.load(url)).toMatch(/^blob:/);
  expect(http.requests).toHaveLength(3);
});
