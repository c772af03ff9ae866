import { mkdir, writeFile } from 'node:fs/promises';
import { basename, join, relative } from 'node:path';
import type { RunnerTestCase } from 'vitest';
import type { App } from './app';

const resultsFolder = join(import.meta.dirname, '../../test-results');
const shownLines = 40;

/** Saves what the phone showed and the whole log; prints where they are, and the log's end. */
export async function reportFailure(test: Readonly<RunnerTestCase>, app: App): Promise<void> {
  const name = `${basename(test.file.name, '.test.ts')} ${test.name}`.replace(/\W+/g, '_').slice(0, 100);
  const picture = join(resultsFolder, `${name}.png`);
  const log = join(resultsFolder, `${name}.log`);
  await mkdir(resultsFolder, { recursive: true });
  await writeFile(log, app.log.join('\n'));
  const shown = await app.page.screenshot({ path: picture, timeout: 5_000 }).then(
    () => picture,
    (error) => `no picture (${error})`,
  );
  console.error(
    [
      `"${test.name}" failed at ${app.page.url()}`,
      `  ${relative('', shown)}`,
      `  ${relative('', log)}`,
      ...app.log.slice(-shownLines).map((line) => `  | ${line}`),
    ].join('\n'),
  );
}
