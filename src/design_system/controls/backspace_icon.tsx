/**
 * Draws the delete sign in the colour of the text around it, hidden from screen readers, so its
 * button needs a label.
 */
export function BackspaceIcon() {
  return (
    <svg
      width="23"
      height="23"
      viewBox="0 0 24 24"
      fill="none"
      stroke="currentColor"
      strokeWidth="1.8"
      strokeLinecap="round"
      strokeLinejoin="round"
      aria-hidden="true"
    >
      <path d="M8.4 5H20a2 2 0 0 1 2 2v10a2 2 0 0 1-2 2H8.4a2 2 0 0 1-1.5-.7L2 12l4.9-6.3A2 2 0 0 1 8.4 5ZM12 9.5l5 5m0-5-5 5" />
    </svg>
  );
}
