import { delay } from '#/toolkit/timers';
import { chooseFile } from '../files/choose_file';
import { needsTapCode } from './backup_file';
import { ChannelError } from './channels';

const leastWidth = 400;
const leastHeight = 300;

/** What the browser has beyond the types of the language. */
interface ChosenPlace extends FileSystemFileHandle {
  remove(): Promise<void>;
}

declare global {
  interface Window {
    /** Some browsers have it switched off. */
    showSaveFilePicker?(options: { readonly suggestedName: string }): Promise<ChosenPlace>;
  }
}

/** False when the person closes the dialog. `saveWithoutDialog` is for browsers that have none to save a file. */
export async function saveBackupFile(
  value: unknown,
  saveWithoutDialog: (value: unknown) => Promise<unknown>,
): Promise<unknown> {
  const { bytes, name } = value as { readonly bytes?: unknown; readonly name?: unknown };
  if (!(bytes instanceof Uint8Array) || typeof name !== 'string') {
    throw new ChannelError('bad_arguments', 'save needs a name and bytes');
  }
  if (!window.showSaveFilePicker || !(await makeRoomForDialog())) {
    return saveWithoutDialog(value);
  }
  const place = await afterTap(window.showSaveFilePicker({ suggestedName: name }));
  if (place) {
    await write(place, bytes as Uint8Array<ArrayBuffer>);
  }
  return place !== null;
}

/** Null when the person closes the dialog. */
export async function pickBackupFile(value: unknown): Promise<unknown> {
  const { maxBytes } = value as { readonly maxBytes?: unknown };
  const file = await afterTap(chooseFile());
  if (!file) {
    return null;
  }
  // Before it is read: somebody may have chosen a film.
  if (file.size > Number(maxBytes)) {
    throw new ChannelError('too_large');
  }
  return { bytes: new Uint8Array(await file.arrayBuffer()), name: file.name };
}

/**
 * Over a smaller window the browser opens no dialog to save, and answers as if the person had cancelled. Nobody would
 * learn why there is no backup.
 */
async function makeRoomForDialog(): Promise<boolean> {
  const hasRoom = () => outerWidth >= leastWidth && outerHeight >= leastHeight;
  if (!hasRoom()) {
    resizeTo(Math.max(outerWidth, leastWidth), Math.max(outerHeight, leastHeight));
    for (let waits = 0; waits < 20 && !hasRoom(); waits += 1) {
      await delay(25);
    }
  }
  return hasRoom();
}

/** Gives null when the person closes the dialog. */
async function afterTap<T>(dialog: Promise<T>): Promise<T | null> {
  try {
    return await dialog;
  } catch (error) {
    const name = error instanceof Error ? error.name : '';
    if (name === 'AbortError') {
      return null;
    }
    // The dialog to save has another word for it than the one to open.
    throw name === 'SecurityError' || name === 'NotAllowedError' ? new ChannelError(needsTapCode) : error;
  }
}

async function write(place: ChosenPlace, bytes: Uint8Array<ArrayBuffer>): Promise<void> {
  let file: FileSystemWritableFileStream | null = null;
  try {
    file = await place.createWritable();
    await file.write(bytes);
    await file.close();
  } catch (error) {
    try {
      await file?.abort();
      // The dialog has emptied it, and people would take it for a backup.
      await place.remove();
    } catch {
      // The same trouble, such as a drive that was pulled out. The first error says more.
    }
    throw new ChannelError('not_written', error instanceof Error ? error.name : '');
  }
}
