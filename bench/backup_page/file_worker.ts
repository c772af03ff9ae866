import { openFileBackup } from '#/core/backup/file/open_file_backup';
import { sealFileBackup } from '#/core/backup/file/seal_file_backup';

/** The app's own worker finds its jobs only in a build of the app. */
const jobs = {
  openFileBackup,
  sealFileBackup: (request: Parameters<typeof sealFileBackup>[0]) => sealFileBackup(request),
};

addEventListener('message', async ({ data: [name, input] }: MessageEvent<[keyof typeof jobs, never]>) => {
  postMessage(await jobs[name](input));
});
