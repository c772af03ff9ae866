import { useState } from 'react';
import type { GalleryPageProps } from '#/design_system/gallery/gallery';
import { sampleReceiveState } from '../testing/sample_receive_state';
import { ReceiveView } from './receive_view';

/** The whole screen. Its amount field, its assets and its kinds of addresses work. */
export default function Receive({ coin }: GalleryPageProps) {
  const [state, setState] = useState(() => sampleReceiveState(coin));
  return (
    <ReceiveView
      state={state}
      aliasHandle={state.supportsAlias ? '@alice2025' : null}
      actions={{
        retry: () => {},
        selectAsset: (asset) => setState(state.copyWith({ asset })),
        selectKind: (addressKind) =>
          setState(state.copyWith({ addressKind, address: state.addressKinds.get(addressKind) })),
        copy: async () => true,
        share: () => {},
      }}
      onBack={() => {}}
    />
  );
}
