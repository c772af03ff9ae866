import type { FileSystem } from '#/platform/files/file_system';
import { AppLogger } from '../utils/logger';
import { parseJson } from '../utils/parse_json';

interface StateFormat<State> {
  readonly fromJson: (json: unknown) => State;
  /** For the log, when the file can't be read. */
  readonly trouble: string;
}

/** What a wallet has written beside its own file. Null when there is nothing that can be read. Never rejects. */
export async function readStateFile<State>(
  files: Pick<FileSystem, 'exists' | 'readText'>,
  path: string,
  { fromJson, trouble }: StateFormat<State>,
): Promise<State | null> {
  try {
    return (await files.exists(path)) ? fromJson(parseJson(await files.readText(path))) : null;
  } catch (error) {
    AppLogger.w(`${trouble}: ${error}`);
    return null;
  }
}
