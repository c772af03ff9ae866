/**
 * Lets the person choose a file of this computer; null when they choose none. Works only shortly after a tap, and throws a
 * `DOMException` named "NotAllowedError" otherwise.
 */
export function chooseFile(accept = ''): Promise<File | null> {
  const input = document.createElement('input');
  input.type = 'file';
  input.accept = accept;
  input.hidden = true;
  // On the page, because an element that nothing refers to may be gone before its dialog closes.
  document.body.append(input);
  return new Promise<File | null>((resolve) => {
    const finish = () => resolve(input.files?.[0] ?? null);
    input.addEventListener('change', finish);
    input.addEventListener('cancel', finish);
    // Unlike `click` this throws, instead of doing nothing, when no tap led here.
    input.showPicker();
  }).finally(() => input.remove());
}
