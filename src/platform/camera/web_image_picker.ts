import type { ImagePicker } from './camera';

export class WebImagePicker implements ImagePicker {
  pick(): Promise<Blob | null> {
    const input = document.createElement('input');
    input.type = 'file';
    input.accept = 'image/*';
    input.hidden = true;
    // On the page, because an element that nothing refers to may be gone before its dialog closes.
    document.body.append(input);
    return new Promise<Blob | null>((resolve) => {
      const finish = () => resolve(input.files?.[0] ?? null);
      input.addEventListener('change', finish);
      input.addEventListener('cancel', finish);
      // Unlike `click` this throws, instead of doing nothing, when no tap led here.
      input.showPicker();
    }).finally(() => input.remove());
  }
}
