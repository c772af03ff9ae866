/** The page moves along while a card opens, or what comes out of the last one would lie behind the tab bar. */
export async function followOpening(card: HTMLElement): Promise<void> {
  const show = () => card.scrollIntoView({ block: 'nearest' });
  const growth = new ResizeObserver(show);
  growth.observe(card);
  await new Promise(requestAnimationFrame); // Until then nothing of it moves.
  await Promise.allSettled(card.getAnimations({ subtree: true }).map(({ finished }) => finished));
  growth.disconnect();
  show(); // Where nothing may move, it was open at once.
}
