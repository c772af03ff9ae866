export const ContactsMessages = {
  title: 'Address Book',
  addContact: 'Add contact',
  editContact: 'Edit contact',
  emptyTitle: 'No contacts yet',
  emptyBody: 'Save an address or @alias to send faster.',
  unreadable: {
    title: "Your contacts can't be read",
    message: 'Please try again. Nothing in your address book has changed.',
  },
  contactsEmptyForCoin: (coin: string) => `No ${coin} contacts yet`,

  sendTo: (contact: string) => `Send to ${contact}`,
  delete: (contact: string) => `Delete ${contact}`,
  confirmDelete: 'Tap to confirm',
  saved: 'Contact saved',
  removed: 'Contact removed',

  chain: 'Chain',
  nameHint: 'Name (optional)',
  zanoAddressHint: 'Zx… or @alias',
  cancel: 'Cancel',
  save: 'Save',
  searchHint: 'Search by name, alias or address',

  resolving: 'Resolving…',
  lookupFailed: 'Lookup failed',
  stillResolving: 'Still resolving that alias. Give it a second, or check the spelling.',

  invalidAlias: 'Invalid alias (use a-z and 0-9, up to 25 characters).',
  aliasesAreZanoOnly: (coin: string) => `Aliases are Zano-only. A ${coin} contact needs an address.`,
  addressOrAliasNeeded: 'A contact needs an address or an alias.',
  invalidAddress: (coin: string) => `Invalid ${coin} address.`,
  alreadySaved: 'That contact is already saved.',
  notFound: 'Contact not found.',
  notSaved: "Your contact couldn't be saved. See whether this device has free space left, then try again.",
  addressTaken: 'Another contact already uses that address.',

  unknown: 'Unknown',

  bookLost: {
    damaged: {
      title: 'Your contacts were damaged',
      message:
        'The file with your address book was damaged. It was set aside, and a new one has begun. Your wallets are not affected.',
    },
    missing: {
      title: 'Your contacts are missing',
      message:
        'The file with your address book is missing, and a new one has begun. To have the old one again, close the wallet, put its whole folder back, then start it again. Your wallets are not affected.',
    },
  },
} as const;
