import type { Page } from 'playwright-core';

/**
 * What a person can't read or touch whole because it reaches over the phone's edge. What can be scrolled into
 * view or ends in an ellipsis doesn't count.
 */
export function findOverflow(page: Page): Promise<string[]> {
  return page.evaluate(() => {
    const found = new Set<string>();
    const mayReachOut = (element: Element | null): boolean => {
      if (!element) {
        return false;
      }
      const { overflowX, textOverflow } = getComputedStyle(element);
      return (
        /auto|scroll/.test(overflowX) || textOverflow === 'ellipsis' || mayReachOut(element.parentElement)
      );
    };
    const check = (element: Element, { width, left, right }: DOMRect) => {
      const isOut = width > 0 && (left < -0.5 || right > innerWidth + 0.5);
      if (isOut && element.checkVisibility({ visibilityProperty: true }) && !mayReachOut(element)) {
        const name = element.getAttribute('data-key') ?? element.textContent?.trim().slice(0, 40);
        found.add(`"${name}" from ${Math.round(left)} to ${Math.round(right)}`);
      }
    };

    const { scrollWidth, scrollHeight } = document.documentElement;
    if (scrollWidth > innerWidth || scrollHeight > innerHeight) {
      found.add(`the whole page, ${scrollWidth} by ${scrollHeight}`);
    }
    for (const element of document.querySelectorAll('a, button, img, input, svg, [role]')) {
      check(element, element.getBoundingClientRect());
    }
    const texts = document.createTreeWalker(document.body, NodeFilter.SHOW_TEXT);
    const range = document.createRange();
    while (texts.nextNode()) {
      const { parentElement, textContent } = texts.currentNode;
      if (parentElement && textContent?.trim()) {
        range.selectNodeContents(texts.currentNode);
        check(parentElement, range.getBoundingClientRect());
      }
    }
    return [...found];
  });
}
