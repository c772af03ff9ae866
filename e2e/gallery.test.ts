/*
 * Checks the design system's gallery in a browser: colours, contrast themes, layout and the
 * handling of presses. The tests share one page; show opens a part of the gallery with the given
 * settings, and screen picks the phone drawn in one accent. Layout is measured inside the page,
 * from the boxes that the browser has really laid out. Emulated media outlive a test, so those
 * that set them put them back before their expectations, which may fail.
 */
import type { Locator, Page } from 'playwright-core';
import { afterAll, beforeAll, describe, expect, test } from 'vitest';
import { OpenGallery } from './driver/open_gallery';

let gallery: OpenGallery;
let page: Page;

beforeAll(async () => {
  gallery = await OpenGallery.start();
  page = gallery.page;
});
afterAll(() => gallery.close());

const show = (settings: Record<string, string>) => gallery.show(settings);
const screen = (accent: string) => page.locator(`[data-screen=${accent}]`);

test('design colours take the accent around them', async () => {
  await show({ page: 'theme' });
  const colors = (accent: string) =>
    screen(accent)
      .locator('[data-tint]')
      .evaluateAll((samples) =>
        samples.map((sample) => {
          // Each sample gets its own canvas, since a translucent colour painted over an earlier
          // one would mix with it.
          const context = new OffscreenCanvas(1, 1).getContext('2d');
          if (!context) {
            throw new Error('No canvas');
          }
          context.fillStyle = getComputedStyle(sample).backgroundColor;
          context.fillRect(0, 0, 1, 1);
          // One painted pixel turns any CSS notation into four numbers from 0 to 255. The last is
          // the opacity: 102 stands for 0.4.
          return [...context.getImageData(0, 0, 1, 1).data].join(' ');
        }),
      );
  // These three don't depend on the accent; the first and the last colour of each list do.
  const same = ['128 128 128 255', '29 29 29 140', '37 37 37 255'];
  expect(await colors('none')).toEqual(['139 145 161 255', ...same, '40 90 160 102']);
  expect(await colors('monero')).toEqual(['161 153 139 255', ...same, '160 97 40 102']);
});

test('in a light contrast theme no icon is white on white', async () => {
  await page.emulateMedia({ forcedColors: 'active', colorScheme: 'light' });
  await show({ page: 'node_picker_view' });
  const colors = await screen('none')
    .locator('svg')
    .evaluateAll((icons) => icons.map((icon) => getComputedStyle(icon).color));
  await page.emulateMedia({ forcedColors: null, colorScheme: null });
  // Comparing sets also fails when the page has no icons, which a check of each icon would let
  // pass.
  expect(new Set(colors)).toEqual(new Set(['rgb(0, 0, 0)']));
});

test('in a contrast theme too, an address to swap to is written once', async () => {
  await page.emulateMedia({ forcedColors: 'active' });
  await show({ page: 'swap_form_view' });
  // Behind the shortened one lies the field's own text.
  const areWritten = await screen('none')
    .getByTestId('swap_destination_field')
    .evaluateAll((fields) =>
      fields
        .filter((field) => field.nextElementSibling)
        .map((field) => field.checkVisibility({ opacityProperty: true })),
    );
  await page.emulateMedia({ forcedColors: null });
  // With opacityProperty, a field of opacity 0 counts as hidden, so its full text is not seen
  // beside the shortened one. An empty set, where no field has such a neighbour, fails as well.
  expect(new Set(areWritten)).toEqual(new Set([false]));
});

test.each([
  ['offline', 'Retry'],
  ['add_token_view', 'Look up'],
  ['alias_claim', 'Continue'],
  ['alerts', 'Save'],
])('in a contrast theme a filled button has a frame: page "%s", "%s"', async (name, label) => {
  await page.emulateMedia({ forcedColors: 'active' });
  await show({ page: name });
  // Forced colours replace the button's own fill, so the border has to show where it ends.
  const frame = await screen('none')
    .getByRole('button', { name: label })
    .first()
    .evaluate((button) => getComputedStyle(button).borderWidth);
  await page.emulateMedia({ forcedColors: null });
  expect(frame).toBe('1px');
});

test('nothing moves when a backup is found, though that is said in fewer words', async () => {
  await show({ page: 'restore_steps', textScale: '1.3' });
  // For each of the first two messages this takes the top of the message and of the line after it,
  // both from the top of their section. Equal pairs mean that the shorter message leaves the next
  // line where it was.
  const heights = await screen('none')
    .getByRole('status')
    .evaluateAll((texts) =>
      texts.slice(0, 2).map((text) => {
        const { top = 0 } = text.closest('section')?.getBoundingClientRect() ?? {};
        return [text, text.nextElementSibling].map((line) => (line?.getBoundingClientRect().top ?? 0) - top);
      }),
    );
  expect(heights[1]).toEqual(heights[0]);
});

test('magnified by half on a small laptop, the lock screen shows every key of the PIN', async () => {
  await show({ page: 'unlock_view', width: '412', height: '433' });
  const bottomOf = (part: Locator) => part.evaluate((element) => element.getBoundingClientRect().bottom);
  const phone = screen('none');
  expect(await bottomOf(phone.getByTestId('pin_key_0'))).toBeLessThanOrEqual(await bottomOf(phone));
});

test('the gaps of a spread column open alike, also those of a column inside it', async () => {
  await show({ page: 'spread_column' });
  // Gives the gaps in document order, those of inner columns included, and how far the first
  // paragraph lies below the top of its box.
  const measure = (key: string) =>
    screen('none')
      .getByTestId(key)
      .evaluate((box) => {
        const heights = [...box.querySelectorAll('[data-spread-gap]')].map(
          (gap) => gap.getBoundingClientRect().height,
        );
        const first = box.querySelector('p')?.getBoundingClientRect().top ?? 0;
        return { heights, above: first - box.getBoundingClientRect().top };
      });
  expect(await measure('shut')).toEqual({ heights: [12, 12], above: 0 });
  // From 12 and 12 the gaps have grown by 6 and 2, and in 'open' by 12 and 4: three to one both
  // times. In 'open' another 12 pixels lie above the first paragraph.
  expect(await measure('half')).toEqual({ heights: [18, 14], above: 0 });
  expect(await measure('open')).toEqual({ heights: [24, 16], above: 12 });
  expect(await measure('nested')).toEqual({ heights: [25, 55], above: 0 });
});

test('a balanced column looks centred', async () => {
  await show({ page: 'spread_column', width: '360' });
  const lefts = await screen('none')
    .getByTestId('balanced')
    .evaluate((area) =>
      [...area.querySelectorAll('p')].map(
        (step) => step.getBoundingClientRect().left - area.getBoundingClientRect().left,
      ),
    );
  // Half of the 320 pixels, less half of the 100 that a step is wide in the middle.
  expect(lefts).toEqual([110, 110, 110]);
});

test.each(['1', '1.3'])(
  'the buttons of an alert stack, the last on top, as soon as one label is too wide: text scale %s',
  async (textScale) => {
    await show({ page: 'alerts', width: '360', textScale });
    const layouts = await screen('none')
      .getByRole('button', { name: 'Cancel' })
      .first()
      .evaluate((cancel) => {
        const save = cancel.nextElementSibling;
        const area = cancel.parentElement;
        if (!save || !area) {
          throw new Error('The alert has no second button');
        }
        const label = document.createRange();
        // Tries 60 labels in one go. The narrow letter makes the width grow in small steps, so the
        // change of layout is met close to its limit. Reading a box makes the browser lay out the
        // new text at once, so no frame has to pass.
        return Array.from({ length: 60 }, (_, count) => {
          save.textContent = 'i'.repeat(count + 1);
          label.selectNodeContents(save);
          // Each button gets half the row after a gap of 8, and 24 of that is not for the label.
          // In a row of 300 pixels a label may be (300 - 8) / 2 - 24 = 122 wide.
          const mayStand = label.getBoundingClientRect().width <= (area.clientWidth - 8) / 2 - 24;
          const [first, last] = [cancel.getBoundingClientRect(), save.getBoundingClientRect()];
          // Stacked, the second button ends exactly one gap of 8 above the first.
          return { mayStand, stands: first.top === last.top, isLastOnTop: last.bottom + 8 === first.top };
        });
      });
    const expected = layouts.map(({ mayStand }) => ({ mayStand, stands: mayStand, isLastOnTop: !mayStand }));
    expect(layouts).toEqual(expected);
    // Both layouts must have occurred, else the comparison above would prove only one of them.
    expect(new Set(layouts.map(({ stands }) => stands)).size).toBe(2);
  },
);

test.each([1, 1.3])('an amount shrinks until it fits, down to 12; text scale %d', async (textScale) => {
  await show({ page: 'figures', width: '412', textScale: `${textScale}` });
  const amount = screen('none').getByText('-1,234,567.8912 ZANO', { exact: true }).first();
  // The width goes to the nearest div around the line, and the size is read after two frames, when
  // an adaptation that follows the layout has been made.
  const fitInto = async (width: number) => {
    const { size, share } = await amount.evaluate(async (line, width) => {
      const area = line.closest('div');
      if (area) {
        area.style.width = `${width}px`;
      }
      await new Promise((done) => requestAnimationFrame(() => requestAnimationFrame(done)));
      const text = document.createRange();
      text.selectNodeContents(line);
      const size = Number.parseFloat(getComputedStyle(line).fontSize);
      return { size, share: text.getBoundingClientRect().width / width };
    }, width);
    // The size without the text scale; the share needs no such step, as text and room are both in
    // real pixels.
    return { size: Math.round((size / textScale) * 1000) / 1000, share };
  };
  expect((await fitInto(2000)).size).toBe(46);
  for (const width of [372, 300, 251]) {
    // The size must be the largest whole one that fits. If the share is 0.98 at 40, then 41 would
    // take 0.98 × 41 / 40 = 1.0045 of the width, which is too much.
    const { size, share } = await fitInto(width);
    expect(size % 1).toBeCloseTo(0);
    expect(share).toBeLessThanOrEqual(1);
    // One size larger would be too long.
    expect((share * (size + 1)) / size).toBeGreaterThan(1);
  }
  expect((await fitInto(40)).size).toBe(12);
});

test('an amount whose parent is only as wide as its text keeps its size', async () => {
  await show({ page: 'figures', width: '412' });
  const sizes = await screen('none')
    .getByText('12.345 jitoSOL')
    .evaluate(async (line) => {
      // The size is set on the headline around the line, and what the line makes of it is read
      // below.
      const amount = line.closest<HTMLElement>('[class*=headline]');
      const found = new Set<string>();
      // Where the parent is as wide as its text, a text that shrinks narrows its own room and
      // could go on shrinking. Steps of 0.7 give many fractional widths, in which a rounding error
      // would show.
      for (let size = 20; size < 40; size += 0.7) {
        amount?.style.setProperty('font-size', `${size}px`);
        await new Promise((done) => requestAnimationFrame(() => requestAnimationFrame(done)));
        // The size drawn over the size set; the set gains a second entry as soon as one step
        // differs.
        found.add((Number.parseFloat(getComputedStyle(line).fontSize) / size).toFixed(3));
      }
      return [...found];
    });
  expect(sizes).toEqual(['1.000']);
});

test('a shortened address can’t be copied', async () => {
  await show({ page: 'address' });
  // Reading the clipboard from a script needs this permission.
  await page.context().grantPermissions(['clipboard-read']);
  await page.keyboard.press('Control+A');
  await page.keyboard.press('Control+C');
  const copied = await page.evaluate(() => navigator.clipboard.readText());
  // Shows that the copying itself worked; without it, an empty clipboard would pass the next
  // check.
  expect(copied).toContain('@alice');
  expect(copied).not.toContain('…');
});

test('a figure and its value share a line only where a pixel is left over', async () => {
  await show({ page: 'figures' });
  const isOneLine = (spare: number) =>
    screen('none')
      .getByText('≈ $0.08')
      .evaluate((approx, spare) => {
        const [figures, figure] = [approx.parentElement, approx.previousElementSibling];
        if (!figures || !figure) {
          throw new Error('The figure is not there');
        }
        const needed = figure.getBoundingClientRect().width + 8 + approx.getBoundingClientRect().width;
        // Leaves exactly the spare pixels beyond the two widths and the gap of 8 between them.
        figures.style.width = `${needed + spare}px`;
        return approx.getBoundingClientRect().left > figure.getBoundingClientRect().right;
      }, spare);
  // The limit lies between the two: 1.05 pixels to spare keep one line, 0.9 already break it.
  expect([await isOneLine(1.05), await isOneLine(0.9)]).toEqual([true, false]);
});

describe('controls', () => {
  // Exact, since a name would otherwise match every button that merely contains it.
  const control = (name: string) => screen('none').getByRole('button', { name, exact: true });

  test('a press that leaves the button does nothing', async () => {
    await show({ page: 'buttons' });
    const button = control('Create wallet');
    const opacity = () => button.evaluate((element) => getComputedStyle(element).opacity);
    await button.hover();
    await page.mouse.down();
    // Polled, because the change may take some frames. 0.85 is the look of a pressed button, 1
    // that of one at rest.
    await expect.poll(opacity).toBe('0.85');
    // Leaves the button with the mouse still down; the pressed look must go before the release.
    await page.mouse.move(5, 5);
    await expect.poll(opacity).toBe('1');
    await page.mouse.up();

    const box = await button.boundingBox();
    // Playwright's touchscreen can only tap, so a finger that stays down and moves is sent through
    // the DevTools protocol.
    const touch = await page.context().newCDPSession(page);
    const at = { x: (box?.x ?? 0) + 50, y: (box?.y ?? 0) + 20 };
    await touch.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: [at] });
    await expect.poll(opacity).toBe('0.85');
    // The finger began 20 pixels below the button's upper edge, so it ends 110 below that edge.
    await touch.send('Input.dispatchTouchEvent', {
      type: 'touchMove',
      touchPoints: [{ x: at.x, y: at.y + 90 }],
    });
    await expect.poll(opacity).toBe('1');
    await touch.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
  });

  test('holding the delete key of the keypad clears the amount, a tap takes one digit', async () => {
    await show({ page: 'amount_keypad' });
    const amount = screen('none').locator('.display-large');
    // The page starts with 12.5, so the 7 makes it 12.57 and one tap on Delete brings 12.5 back.
    await screen('none').getByTestId('keypad_7').first().click();
    expect(await amount.textContent()).toBe('12.57');
    const remove = control('Delete').first();
    await remove.click();
    expect(await amount.textContent()).toBe('12.5');
    // The delay lies between press and release: held for 700 milliseconds, the key empties the
    // amount instead of taking one digit.
    await remove.click({ delay: 700 });
    expect(await amount.textContent()).toBe('0');
  });

  test('two thumbs that overlap type two digits', async () => {
    await show({ page: 'amount_keypad' });
    const keypad = screen('none');
    // A point 20 pixels inside the key; the digit serves as the id that tells the two fingers
    // apart.
    const middleOf = async (digit: number) => {
      const box = await keypad.getByTestId(`keypad_${digit}`).first().boundingBox();
      return { x: (box?.x ?? 0) + 20, y: (box?.y ?? 0) + 20, id: digit };
    };
    const [seven, nine] = await Promise.all([middleOf(7), middleOf(9)]);
    const touch = await page.context().newCDPSession(page);
    const send = (type: 'touchStart' | 'touchEnd', ...touchPoints: (typeof seven)[]) =>
      touch.send('Input.dispatchTouchEvent', { type, touchPoints });
    await send('touchStart', seven);
    // The 9 goes down while the 7 is still held, and neither may be lost: 12.5 becomes 12.579.
    await send('touchStart', seven, nine);
    await send('touchEnd', seven);
    await send('touchEnd');
    expect(await keypad.locator('.display-large').textContent()).toBe('12.579');
  });

  // The two heights lie on either side of the limit: from 720 on, the keys are 54 high instead of
  // 48.
  test.each([
    ['719', 48],
    ['720', 54],
  ])('on a screen %s high the keys of the keypad are %i high', async (height, keyHeight) => {
    await show({ page: 'amount_keypad', height });
    const key = screen('none').getByTestId('keypad_del').first();
    expect((await key.boundingBox())?.height).toBe(keyHeight);
  });
});
