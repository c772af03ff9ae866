export const ContactsMessages = {
  contactsEmptyForCoin: (coin: string) => `No ${coin} contacts yet`,
} as const;
