/**
 * Holds the fixed QR code label, written in lower case.
 */
export const AddressMessages = {
  qrCode: 'qr code',
} as const;
