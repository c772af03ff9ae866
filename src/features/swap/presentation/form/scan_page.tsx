/*
 * Opens the address scanner with WalletConnect and the private payment hint off.
 */
import { ScanAddressPage } from '#/features/scanner/presentation/scan_address_page';

export const scanPage = () => <ScanAddressPage allowWalletConnect={false} privatePayHint={false} />;
