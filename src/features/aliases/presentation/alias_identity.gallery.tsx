/*
 * Shows the wallet's side of aliases in samples: the banner that offers one, the view of those it
 * has, and the wait for them. The lists are fixed and the presses do nothing.
 */
import { Sample, Samples } from '#/design_system/gallery/samples';
import { AliasBanner } from './alias_banner';
import { AliasIdentityView } from './alias_identity_view';
import { AliasLoadingView } from './alias_loading_view';

const press = () => {};
const longest = 'abcdefghijklmnopqrstuvwxy';
/**
 * One alias leaves the list of further ones out, two begin it, and eight are there to outgrow the
 * height of 520 and scroll.
 */
const wallets: Readonly<Record<string, readonly string[]>> = {
  'one alias': ['alice7'],
  'two aliases': [longest, 'bobby1'],
  'many aliases': ['alice7', longest, 'bobby1', 'carol1', 'david1', 'erica1', 'fred11', 'grace1'],
};

export default function AliasIdentity() {
  return (
    <Samples>
      <Sample title="offered on the home screen">
        <AliasBanner onRegister={press} onDismiss={press} />
      </Sample>
      {Object.entries(wallets).map(([title, aliases]) => (
        <Sample key={title} title={title}>
          <div style={{ height: 520, margin: '0 -20px', overflow: 'auto' }}>
            <AliasIdentityView aliases={aliases} onDone={press} />
          </div>
        </Sample>
      ))}
      <Sample title="being looked for">
        <div style={{ height: 200 }}>
          <AliasLoadingView />
        </div>
      </Sample>
    </Samples>
  );
}
