export const ScannerMessages = {
  notAnAddress: "That code isn't an address or a payment request.",
  multipleRecipients:
    'This request pays several recipients at once. Rivevir Ovuvor sends to one recipient per transaction.',
  unsupportedRequirement:
    "This request needs a feature this wallet doesn't support, so it can't be paid from here.",
  unknownNetwork: "This code is for another network or app, so it can't be paid from here.",
  memoNotAllowed:
    "This request attaches a memo to a transparent address, which can't carry one. Ask the recipient for a shielded address.",
  malformed: 'This payment request is malformed. Ask the recipient for a new one.',
  walletConnect: 'This is a WalletConnect code for connecting a dApp, not an address.',
  walletConnectOutdated: 'This dApp uses an old version of WalletConnect that no longer works.',
  walletConnectMalformed: 'This WalletConnect code is incomplete. Scan or copy it again.',
  noCodeInImage: 'No QR code found in that image.',

  caption: 'Scan a QR for an address or payment request.',
  captionWalletConnect: 'Scan an address, payment or WalletConnect QR.',
  privatePayHint: 'USDC, USDT and other crypto bills are paid with Private Pay.',

  scanPhoto: 'Scan a QR from a photo',
  enterAddress: 'Enter address',
  torch: 'Flashlight',
  fieldHint: 'Paste or type an address',
  fieldHintWalletConnect: 'Paste or type an address or WalletConnect link',
  paste: 'Paste',
  cancel: 'Cancel',
  useAddress: 'Use address',

  cameraRefused: 'The app may not use the camera.',
  noCamera: 'There is no camera.',
  cameraFailed: 'The camera could not be started.',
} as const;
