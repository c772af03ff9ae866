import { deviceToken } from '#/platform/device';
import { sl } from '#/toolkit/locator';
import { ImageCache, imageCacheToken } from './image_cache';

export function initImageCache(): void {
  sl.registerLazySingleton(imageCacheToken, () => new ImageCache(sl.get(deviceToken)));
}
