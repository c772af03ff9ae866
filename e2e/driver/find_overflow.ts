/*
 * Measures, inside the page, which boxes cross the left or right edge of their screen, and
 * describes each with its rounded edges. Controls and pictures are measured by their own box,
 * texts through a range. Both go through `check`, which lets `mayReachOut` excuse them, and a set
 * drops repeated descriptions.
 */
import type { Page } from 'playwright-core';

/**
 * What a person can't read or touch whole because it reaches over the phone's edge. What can be scrolled into
 * view or ends in an ellipsis doesn't count. `phones` finds the screens on a page that shows several.
 */
export function findOverflow(page: Page, phones = 'html'): Promise<string[]> {
  return page.evaluate((phones) => {
    const found = new Set<string>();
    // Climbs from the element up to its screen, which itself excuses nothing. One ancestor that
    // scrolls or ends in an ellipsis is enough.
    const mayReachOut = (element: Element | null): boolean => {
      if (!element || element.matches(phones)) {
        return false;
      }
      const { overflowX, textOverflow } = getComputedStyle(element);
      return (
        /auto|scroll/.test(overflowX) || textOverflow === 'ellipsis' || mayReachOut(element.parentElement)
      );
    };
    const check = (element: Element, { width, left, right }: DOMRect) => {
      const edges = element.closest(phones)?.getBoundingClientRect();
      // Half a pixel is tolerated: on a screen from 0 to 360, a right edge at 360.5 passes and one
      // at 361 counts.
      const isOut = width > 0 && edges && (left < edges.left - 0.5 || right > edges.right + 0.5);
      if (isOut && element.checkVisibility({ visibilityProperty: true }) && !mayReachOut(element)) {
        const name = element.getAttribute('data-key') ?? element.textContent?.trim().slice(0, 40);
        found.add(`"${name}" from ${Math.round(left)} to ${Math.round(right)}`);
      }
    };

    const { scrollWidth, scrollHeight } = document.documentElement;
    if (phones === 'html' && (scrollWidth > innerWidth || scrollHeight > innerHeight)) {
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
        // A text can reach beyond the element around it, so its own box is measured.
        range.selectNodeContents(texts.currentNode);
        check(parentElement, range.getBoundingClientRect());
      }
    }
    return [...found];
  }, phones);
}
