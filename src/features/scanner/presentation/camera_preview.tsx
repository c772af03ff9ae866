/*
 * Binds the scanner's stream to a video element and passes on the codes found in it. One effect
 * hands over the stream, the next watches the element, and an error takes the video's place.
 */
import { useEffect, useEffectEvent, useRef } from 'react';
import { useIsTopRoute } from '#/toolkit/navigation/use_route';
import { useListenable } from '#/toolkit/use_listenable';
import type { CameraScanner } from '../data/camera_scanner';
import { CameraErrorView } from './camera_error_view';
import styles from './camera_preview.module.css';

interface CameraPreviewProps {
  readonly scanner: CameraScanner;
  readonly onCode: (text: string) => void;
}

/** What the camera sees. Codes don't count while something lies above the page. */
export function CameraPreview({ scanner, onCode }: CameraPreviewProps) {
  const video = useRef<HTMLVideoElement>(null);
  const stream = useListenable(scanner, (it) => it.stream);
  const error = useListenable(scanner, (it) => it.error);
  const isTop = useIsTopRoute();
  // Calls the newest onCode without being a dependency, so a new callback doesn't restart the
  // watching.
  const report = useEffectEvent(onCode);

  useEffect(() => {
    if (video.current) {
      video.current.srcObject = stream;
    }
  }, [stream]);
  // What watch returns becomes the cleanup, run when a dependency changes or the view goes.
  useEffect(
    () =>
      video.current && stream && isTop ? scanner.watch(video.current, (text) => report(text)) : undefined,
    [scanner, stream, isTop],
  );
  if (error) {
    return <CameraErrorView reason={error.reason} />;
  }
  return <video ref={video} className={styles.video} autoPlay playsInline muted />;
}
