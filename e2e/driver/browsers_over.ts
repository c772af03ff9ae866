import { readdir, readFile } from 'node:fs/promises';

/** The ids of the browsers whose profile lies there. Found on Linux only. */
export async function browsersOver(place: string): Promise<readonly number[]> {
  const found: number[] = [];
  for (const id of (await readdir('/proc').catch(() => [])).filter((name) => /^\d+$/.test(name))) {
    const line = await readFile(`/proc/${id}/cmdline`, 'utf8').catch(() => '');
    if (line.includes(`--user-data-dir=${place}`) && !line.includes('--type=')) {
      found.push(Number(id));
    }
  }
  return found;
}
