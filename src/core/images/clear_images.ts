import { sl } from '#/toolkit/locator';
import { imageCacheToken } from './image_cache';
import { initImageCache } from './init_image_cache';

/** Also those of an earlier start, when no page has shown any yet. */
export default function clearImages(): Promise<void> {
  sl.registerOnce(initImageCache);
  return sl.get(imageCacheToken).clear();
}
