/*
 * Shows the add-token sheet in its different states, one sample each, without a cubit or a wallet.
 * Each sample is a set of changes laid over the initial state, and the callbacks do nothing, so a
 * sample stays as it is drawn. The errors come from `addTokenTexts`, as they do in the cubit, and
 * so follow the chain that is chosen.
 */
import { Asset } from '#/core/assets/asset';
import { contractTokenSpecFor } from '#/core/assets/contract_token_spec';
import { CoinType } from '#/core/coins/coin_type';
import type { GalleryPageProps } from '#/design_system/gallery/gallery';
import { Sample, Samples } from '#/design_system/gallery/samples';
import { AddTokenState } from './add_token_cubit';
import { addTokenTexts } from './add_token_texts';
import { AddTokenView } from './add_token_view';

const press = () => {};
const panel = {
  margin: '0 -20px',
  paddingTop: 28,
  background: 'var(--accent-dark-shade-1)',
  borderRadius: '24px 24px 0 0',
};

/** Chains without such tokens show that of Ethereum. */
export default function AddTokenGallery({ coin }: GalleryPageProps) {
  const spec = contractTokenSpecFor(coin) ?? contractTokenSpecFor(CoinType.ethereum);
  // The fallback is a lookup as well and may, by its type, give nothing.
  if (!spec) {
    return null;
  }
  // Taken from a built-in token, so that the address has the form the chain uses. Without one the
  // field stays empty.
  const address = spec.builtInTokens[0]?.contract ?? '';
  const token = new Asset({
    id: 'token',
    ticker: 'USDX',
    name: 'Dollar of X',
    decimals: 18,
    contract: address,
  });
  const { notThere, notUsable, unreachable } = addTokenTexts(spec);
  // An entry names only what differs from the initial state, so `empty` is the initial state
  // itself.
  const samples: Record<string, Partial<AddTokenState>> = {
    empty: {},
    checking: { address, isChecking: true },
    found: { address, token },
    'found, at its longest': {
      address,
      token: token.copyWith({ ticker: 'WWWWWWWWWWWWWWW…', name: 'MMMMMMMMMMMMMMM…' }),
    },
    'not there': { address, error: notThere },
    'not usable': { address, error: notUsable },
    'no answer': { address, error: unreachable },
  };
  return (
    <Samples>
      {Object.entries(samples).map(([title, changes]) => (
        <Sample key={title} title={title}>
          <div style={panel}>
            <AddTokenView
              spec={spec}
              state={AddTokenState.initial.copyWith(changes)}
              onTyped={press}
              onPaste={press}
              onLookUp={press}
              onAdd={press}
            />
          </div>
        </Sample>
      ))}
    </Samples>
  );
}
