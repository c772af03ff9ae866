/** What the device has lost or refuses, and what to do about it. */
export const StorageMessages = {
  diskFull: 'The disk is full. Free some space, then enter your PIN again.',
  noAccess: 'The wallet may not use its own folder. Allow it to, then enter your PIN again.',
  outOfReach:
    "The wallet's folder is out of reach. If it lies on a disk of its own, connect that disk, then try again.",
  keyringLocked: "This device's keyring is locked. Unlock it, then enter your PIN again.",
  keyMissing:
    "The key to your passwords is missing from this device. Put the wallet's whole folder back, or begin with an empty one and your recovery phrases.",
  secretsDamaged:
    "The file with your PIN and passwords is damaged. Put a copy of the wallet's whole folder back, or begin with an empty one and your recovery phrases.",
  takenOver:
    'The wallet has been opened elsewhere with the same data. Close it there, then start it here again.',
  secretsOutOfReach: "This phone's secure storage could not be read. Please try again.",

  listLost: {
    title: 'Your wallets are back',
    message:
      'Some wallets were missing from the list. They were found on this device and are in it again, but the names you gave them may be lost.',
  },
  filesLost: {
    title: 'Wallet files are missing',
    message:
      "Some of your wallets can't be opened, because their files are missing from this device. Their funds are safe on the blockchain. Close the wallet, put its whole folder back, then start it again. Or restore these wallets from their recovery phrases.",
  },
  passwordsLost: {
    title: 'Passwords are missing',
    message:
      "Some of your wallets can't be opened, because their passwords are missing from this device. Their funds are safe on the blockchain. Close the wallet, put its whole folder back, then start it again. Or restore these wallets from their recovery phrases.",
  },
  databaseLost: {
    damaged: {
      title: 'Your notes were damaged',
      message:
        'The file with your notes and saved recipients was damaged. It was set aside, and a new one has begun. Your wallets are not affected.',
    },
    missing: {
      title: 'Your notes are missing',
      message:
        'The file with your notes and saved recipients is missing, and a new one has begun. To have the old one again, close the wallet, put its whole folder back, then start it again. Your wallets are not affected.',
    },
  },
  notSaved: {
    title: "The wallet can't save",
    message:
      'This device takes no data from the wallet. Free some space on its disk, then start the wallet again.',
  },
  lossRead: 'OK',
} as const;
