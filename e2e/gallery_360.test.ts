/*
 * Tests the gallery's fit at width 360, text unscaled.
 */
import { testGalleryFits } from './driver/test_gallery_fits';

testGalleryFits({ width: '360', textScale: '1', direction: 'ltr' });
