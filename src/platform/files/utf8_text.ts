import { FileSystemError } from './file_system';

/** The text of a file, refused when its bytes are no text: a damaged file must not pass for another one. */
export function decodeText(path: string, bytes: Uint8Array): string {
  try {
    return new TextDecoder('utf-8', { fatal: true }).decode(bytes);
  } catch {
    throw new FileSystemError('BadEncoding', path, `The file "${path}" is not UTF-8 text.`);
  }
}
