import type { Page } from 'playwright-core';

const longestName = 'Bitcoin Cash'.length;

/** Texts no longer than a coin's name that end in an ellipsis: there has to be room for these. */
export function findCutNames(page: Page): Promise<string[]> {
  return page.evaluate((longest) => {
    const texts = [...document.querySelectorAll('*')]
      .filter(
        (line) => getComputedStyle(line).textOverflow === 'ellipsis' && line.scrollWidth > line.clientWidth,
      )
      .map(({ textContent }) => textContent.trim())
      // What was shortened with care may need more than it gets.
      .filter((text) => text.length <= longest && !text.includes('…'));
    return [...new Set(texts)];
  }, longestName);
}
