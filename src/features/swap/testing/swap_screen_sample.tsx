/*
 * Shows its children in a gallery sample, on the app's background and in a box of fixed height.
 */
import type { ReactNode } from 'react';
import { Sample } from '#/design_system/gallery/samples';
import { ZareriBackground } from '#/design_system/surfaces/zareri_background';

interface SwapScreenSampleProps {
  readonly title: string;
  readonly children: ReactNode;
}

/**
 * Container queries for `screen` measure this box, not the window. Size containment ignores the
 * content, so without the height the box would collapse.
 */
const phone = { position: 'relative', height: 780, margin: '0 -20px', container: 'screen / size' } as const;

/** A whole screen on a page of the gallery. */
export function SwapScreenSample({ title, children }: SwapScreenSampleProps) {
  return (
    <Sample title={title}>
      <div style={phone}>
        <ZareriBackground>{children}</ZareriBackground>
      </div>
    </Sample>
  );
}
