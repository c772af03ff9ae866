import { plural } from './plural';

export const DeleteWalletMessages = {
  title: 'Delete wallet?',
  body: 'Without your seed phrase, funds in this wallet are unrecoverable. This cannot be undone.',
  recoveringNote: 'This wallet is still recovering its history. Deleting it stops that scan.',
  instruction: 'To confirm, type “delete” below.',
  word: 'delete',
  confirm: 'Delete',

  lastWalletDecoysNote: (count: number) =>
    plural(count, {
      one: 'This also deletes your 1 decoy wallet from this phone.',
      other: `This also deletes your ${count} decoy wallets from this phone.`,
    }),
} as const;
