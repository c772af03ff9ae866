/*
 * Serves one CloudFolder to the parent process over its IPC channel: `open` has to come first,
 * then `call` runs a method by its name.
 */
import { answerCalls } from '../children/child_calls';
import { endWithHost } from '../children/end_with_host';
import { CloudFolder, type CloudFolderOptions } from './cloud_folder';
import { folderTrouble } from './folder_trouble';

endWithHost();

let folder: CloudFolder | null = null;

answerCalls(
  {
    post: (message) => void process.send?.(message),
    onMessage: (listener) => void process.on('message', listener),
  },
  {
    open(options: CloudFolderOptions) {
      folder = new CloudFolder(options);
    },
    async call(method: keyof CloudFolder, values: never[]) {
      if (!folder) {
        throw new TypeError('The folder was not opened.');
      }
      try {
        // Without `await` here a rejected promise would leave past the `catch`, and its error
        // would miss folderTrouble.
        return await (folder[method] as (...given: never[]) => unknown)(...values);
      } catch (error) {
        throw folderTrouble(error);
      }
    },
    /** For tests of what hangs. */
    hang: () => new Promise(() => {}),
  },
);
