/*
 * Shows ReceiveView on sample data held in React state. A chosen asset or kind of address swaps in
 * a copy of that state and the view is drawn again; retry, copy, share and back do nothing here.
 */
import { useState } from 'react';
import { chainCapabilities } from '#/config/chain_capabilities';
import type { GalleryPageProps } from '#/design_system/gallery/gallery';
import { sampleReceiveState } from '../testing/sample_receive_state';
import { ReceiveView } from './receive_view';

/** The whole screen. Its amount field, its assets and its kinds of addresses work. */
export default function Receive({ coin }: GalleryPageProps) {
  const [state, setState] = useState(() => sampleReceiveState(coin));
  return (
    <ReceiveView
      state={state}
      aliasHandle={chainCapabilities[coin.name].aliases ? '@alice2025' : null}
      actions={{
        retry: () => {},
        selectAsset: (asset) => setState(state.copyWith({ asset })),
        // Kind and address change in one copy, so the view is never drawn with a new kind beside
        // the old address.
        selectKind: (addressKind) =>
          setState(state.copyWith({ addressKind, address: state.addressKinds.get(addressKind) })),
        confirmCopy: () => {},
        share: () => {},
      }}
      onBack={() => {}}
    />
  );
}
