export const ReorderMessages = {
  title: 'Move',
  up: 'Move up',
  down: 'Move down',
  first: 'Move to the top',
} as const;
