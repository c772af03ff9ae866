import type { WebFile } from './web_views_host';

/** As much as one message to the host takes. */
const longestFiles = 32 * 1024 * 1024;

/** The device's own dialog. Null when people chose none, too much for one message, or never touched the page. */
export async function chooseFiles({
  accept,
  isMultiple,
  onTooLarge,
}: {
  readonly accept: string;
  readonly isMultiple: boolean;
  readonly onTooLarge: () => void;
}): Promise<readonly WebFile[] | null> {
  const input = document.createElement('input');
  input.type = 'file';
  input.accept = accept;
  input.multiple = isMultiple;
  input.hidden = true;
  // On the page, because an element that nothing refers to may be gone before its dialog closes.
  document.body.append(input);
  try {
    await new Promise((resolve) => {
      input.addEventListener('change', resolve);
      input.addEventListener('cancel', resolve);
      input.showPicker();
    });
    const files = [...(input.files ?? [])];
    if (files.reduce((sum, { size }) => sum + size, 0) > longestFiles) {
      onTooLarge();
      return null;
    }
    return await Promise.all(
      files.map(async (file) => ({ name: file.name, bytes: new Uint8Array(await file.arrayBuffer()) })),
    );
  } catch (error) {
    if (error instanceof DOMException && error.name === 'NotAllowedError') {
      return null;
    }
    throw error;
  } finally {
    input.remove();
  }
}
