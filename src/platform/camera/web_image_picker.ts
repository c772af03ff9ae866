/*
 * Lets the person choose a picture through the browser's file dialog.
 */
import { chooseFile } from '../files/choose_file';
import type { ImagePicker } from './camera';

export class WebImagePicker implements ImagePicker {
  pick(): Promise<Blob | null> {
    return chooseFile('image/*');
  }
}
