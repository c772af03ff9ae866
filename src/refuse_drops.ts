/** The browser would open a file or an address in a window of its own, and a web app could ask people to drop one on it. */
export function refuseDrops(): void {
  addEventListener('dragover', (event) => {
    const { dataTransfer, target } = event;
    const isField = target instanceof Element && target.matches('input, textarea');
    // A field takes text, such as an address that is to be paid.
    if (dataTransfer && (!isField || dataTransfer.types.includes('Files'))) {
      event.preventDefault();
      dataTransfer.dropEffect = 'none';
    }
  });
}
