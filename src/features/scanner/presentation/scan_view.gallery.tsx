/*
 * Shows the scan view in two states without a camera: over a painted background with the torch on,
 * and with camera access refused. The second one leaves out onToggleTorch, which disables the
 * torch button, and has the longer caption.
 */
import { ScannerMessages } from '#/l10n/scanner_messages';
import { CameraErrorView } from './camera_error_view';
import { ScanView } from './scan_view';

const press = () => {};
/**
 * Positioned absolutely, so it fills the nearest positioned box: the relative wrapper around each
 * view.
 */
const picture = (
  <div
    style={{
      position: 'absolute',
      inset: 0,
      background: 'linear-gradient(160deg, #c8b79a, #5d6b73 60%, #2b3034)',
    }}
  />
);

export default function Scanner() {
  return (
    <>
      <div style={{ position: 'relative', height: '100%' }}>
        <ScanView
          preview={picture}
          caption={ScannerMessages.caption}
          isTorchOn
          onToggleTorch={press}
          onClose={press}
          onScanPhoto={press}
          onEnterAddress={press}
        />
      </div>
      <div style={{ position: 'relative', height: '100%' }}>
        <ScanView
          preview={<CameraErrorView reason="refused" />}
          caption={`${ScannerMessages.captionWalletConnect} ${ScannerMessages.privatePayHint}`}
          isTorchOn={false}
          onClose={press}
          onScanPhoto={press}
          onEnterAddress={press}
        />
      </div>
    </>
  );
}
