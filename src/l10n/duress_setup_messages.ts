export const DuressSetupMessages = {
  intro: 'If someone forces you to open your wallet, enter your duress PIN instead of your real one.',
  opensDecoys: 'It opens decoy wallets with the same names as yours.',
  hidesWallets: 'Your real wallets stay hidden and untouched.',
  wayBack: 'To get back, lock the app and enter your real PIN.',
  limits:
    "Duress mode protects you in person. Someone who copies and examines your phone's storage could still find the decoys.",

  ownPin: 'Enter your PIN',
  ownPinBody: "Confirm it's you before changing security settings.",
  choosePin: 'Choose a duress PIN',
  newPin: 'New duress PIN',
  choosePinBody:
    "You'll enter it instead of your real PIN if someone forces you to open the app. Pick one you'll remember under stress.",
  confirmPin: 'Enter it again',
  confirmPinBody: 'Enter your duress PIN once more.',
  pinErrors: {
    incorrect: 'Incorrect PIN',
    own: "That's your current PIN. Choose a different one.",
    taken: 'Choose a different PIN.',
    mismatch: "PINs don't match. Try again.",
  },
  pinChanged: 'Duress PIN changed',

  decoys: "We'll make a new, empty wallet for each of yours, with the same name. Untick any you don't want.",
  notFinished: "Duress mode couldn't be set up. Nothing was changed.",
  notCreated: "Couldn't create the decoy wallets. Nothing was changed. Try again.",
  fundLater: 'You can add funds to the decoys later so they look used.',
  untickedStay: "Wallets you untick still appear in the lock screen's wallet list.",
  pickOne: 'Pick at least one wallet',

  onlyPins: 'Using only your PINs is safest.',

  done: 'Done',
  practise: 'Practise it',
  practiseBody: 'Close and reopen the app, then enter your duress PIN.',
  fundDecoys: 'Make it believable',
  fundDecoysBody: 'Add a small amount to each decoy so it looks used.',
  fundFromExchange: 'Fund decoys from an exchange',
  fundFromExchangeBody: 'On public networks, payments from your real wallet can be traced to a decoy.',
} as const;
