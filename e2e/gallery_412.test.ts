/*
 * Tests the gallery's fit at width 412, right to left.
 */
import { testGalleryFits } from './driver/test_gallery_fits';

testGalleryFits({ width: '412', textScale: '1', direction: 'rtl' });
