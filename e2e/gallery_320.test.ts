/*
 * Tests the gallery's fit at width 320 with enlarged text.
 */
import { testGalleryFits } from './driver/test_gallery_fits';

testGalleryFits({ width: '320', textScale: '1.3', direction: 'ltr' });
