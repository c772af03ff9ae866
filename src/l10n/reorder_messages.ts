export const ReorderMessages = {
  title: 'Move',
  up: 'Move up',
  down: 'Move down',
  first: 'Move to the top',
  place: (place: number, count: number) => `Place ${place} of ${count}`,
} as const;
