import { afterAll, beforeAll, expect, test } from 'vitest';
import { findCutNames } from './find_cut_names';
import { findOverflow } from './find_overflow';
import { OpenGallery } from './open_gallery';

interface Phone {
  readonly width: string;
  readonly textScale: string;
  readonly direction: 'ltr' | 'rtl';
}

/** Looks at every page of the gallery on phones of one kind. Each kind has its own file, so that they run side by side. */
export function testGalleryFits(phone: Phone): void {
  let gallery: OpenGallery;
  beforeAll(async () => {
    gallery = await OpenGallery.start();
  });
  afterAll(() => gallery.close());

  test(`everything fits a screen ${phone.width} wide, text scale ${phone.textScale}, ${phone.direction}`, async () => {
    const { page, errors } = gallery;
    await gallery.show({ ...phone });
    const pages = page.getByLabel('page');
    const names = await pages.locator('option').allTextContents();
    expect(names).not.toEqual([]);
    for (const name of names) {
      await pages.selectOption(name);
      await page.evaluate(() => document.fonts.ready);
      const [overflow, cut] = [await findOverflow(page, '[data-screen]'), await findCutNames(page)];
      expect({ name, overflow, cut, errors }).toEqual({ name, overflow: [], cut: [], errors: [] });
    }
  });
}
