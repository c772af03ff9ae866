import type { ReactNode } from 'react';
import { Sample } from '#/design_system/gallery/samples';
import { CardSheet } from '#/design_system/surfaces/card_sheet';

interface SheetSampleProps {
  readonly title: string;
  readonly children: ReactNode;
}

/** The content of a sheet on a page of the gallery, as wide as it is on the phone. */
export function SheetSample({ title, children }: SheetSampleProps) {
  return (
    <Sample title={title}>
      <div style={{ margin: '0 -20px' }}>
        <CardSheet>{children}</CardSheet>
      </div>
    </Sample>
  );
}
