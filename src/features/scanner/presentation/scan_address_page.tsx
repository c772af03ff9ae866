/*
 * Gathers texts from the camera, a photo and the keyboard and sends them all through accept, which
 * parses them and either closes the route with the result or tells why the text is refused. The
 * photo and keyboard paths wait for the person, so the page may no longer be on top when their
 * text arrives. The scanner belongs to the page and is closed with it.
 */
import { useEffect, useRef, useState } from 'react';
import { parseScannedText } from '#/core/payment_links/parse_scanned_text';
import type { ScanResult } from '#/core/payment_links/scan_result';
import { AppLogger } from '#/core/utils/logger';
import { ScannerMessages } from '#/l10n/scanner_messages';
import { deviceToken } from '#/platform/device';
import { sl } from '#/toolkit/locator';
import { useRoute } from '#/toolkit/navigation/use_route';
import { useRouter } from '#/toolkit/navigation/use_router';
import { useSnackBar } from '#/toolkit/overlays/use_snack_bar';
import { useListenable } from '#/toolkit/use_listenable';
import { CameraScanner } from '../data/camera_scanner';
import { scanRejectionMessage } from '../domain/scan_rejection_message';
import { CameraPreview } from './camera_preview';
import { showEnterAddressSheet } from './enter_address_sheet';
import { ScanView } from './scan_view';

interface ScanAddressPageProps {
  readonly allowWalletConnect: boolean;
  /** Whether the caption mentions Private Pay. */
  readonly privatePayHint: boolean;
}

/**
 * Reads a recipient from the camera, a photo or the keyboard, and closes with it:
 *
 *     const page = () => <ScanAddressPage allowWalletConnect={false} privatePayHint />;
 *     const result = await router.pushPage<ScanResult>('scanAddress', page, slideUpStyle);
 */
export function ScanAddressPage({ allowWalletConnect, privatePayHint }: ScanAddressPageProps) {
  const router = useRouter();
  const route = useRoute<ScanResult>();
  const scanner = useScanner();
  const hasTorch = useListenable(scanner, (it) => it.hasTorch);
  const isTorchOn = useListenable(scanner, (it) => it.isTorchOn);
  // A ref and not a state, as nothing drawn depends on it. Texts A, A, B, A bring three messages
  // when all are refused: only a direct repeat is silent.
  const lastRejected = useRef<string | null>(null);
  const say = useSnackBar();

  const accept = (text: string) => {
    // The page is closed already, or the person is busy with something above it.
    if (!route.isTop) {
      return;
    }
    const result = ScanAddressPage.parse(text, allowWalletConnect);
    // A pairing can stand in place of an address, so either one is enough to close with.
    if (result.address || result.pairing) {
      route.close(result);
    } else if (text !== lastRejected.current) {
      lastRejected.current = text;
      say(scanRejectionMessage(result.problem));
    }
  };
  const scanPhoto = async () => {
    let text: string | null = null;
    try {
      const photo = await sl.get(deviceToken).imagePicker.pick();
      if (!photo) {
        // The person picked nothing, so there is nothing to report.
        return;
      }
      text = await scanner.readPhoto(photo);
    } catch (error) {
      // A failed pick or read leaves text null and so ends in the same message as a photo without
      // a code.
      AppLogger.w(`Scanner: photo not read: ${error}`);
    }
    if (text) {
      accept(text);
    } else if (route.isTop) {
      // This message doesn't go through accept, so it needs its own check that the page wasn't
      // left or covered during the reading.
      say(ScannerMessages.noCodeInImage);
    }
  };
  const enterAddress = async () => {
    const hint = allowWalletConnect ? ScannerMessages.fieldHintWalletConnect : ScannerMessages.fieldHint;
    const text = await showEnterAddressSheet(router, hint);
    if (text) {
      accept(text);
    }
  };

  const caption = allowWalletConnect ? ScannerMessages.captionWalletConnect : ScannerMessages.caption;
  return (
    <ScanView
      preview={<CameraPreview scanner={scanner} onCode={accept} />}
      caption={privatePayHint ? `${caption} ${ScannerMessages.privatePayHint}` : caption}
      isTorchOn={isTorchOn}
      onToggleTorch={hasTorch ? () => void scanner.toggleTorch() : undefined}
      onClose={() => route.close()}
      onScanPhoto={() => void scanPhoto()}
      onEnterAddress={() => void enterAddress()}
    />
  );
}

/** Reads a pasted text as the scanner reads a code. */
ScanAddressPage.parse = parseScannedText;

function useScanner(): CameraScanner {
  // The initializer serves the first render; later ones keep the same scanner.
  const [scanner] = useState(() => new CameraScanner(sl.get(deviceToken).camera));
  // The effect does nothing but return its cleanup, which closes the scanner when the page goes.
  useEffect(() => () => scanner.close(), [scanner]);
  return scanner;
}
