/*
 * Shows the header with a title alone, without a button, as a closing screen and with texts too
 * long for their line. The third sample passes both `subtitle` and `below`, of which only `below`
 * may appear.
 */
import { Sample, Samples } from '../gallery/samples';
import { CloseIcon } from '../icons/icons';
import { PushScreenHeader } from './push_screen_header';

/**
 * Has to be passed although it does nothing: without `onBack` the header draws no button.
 */
const close = () => {};

export default function Headers() {
  return (
    <Samples>
      <Sample title="Title">
        <PushScreenHeader title="Review transfer" onBack={close} />
      </Sample>
      <Sample title="Without a way back">
        <PushScreenHeader title="Creating wallet" subtitle="This takes a moment" />
      </Sample>
      <Sample title="Closes">
        <PushScreenHeader
          title="Aliases"
          subtitle="Not shown"
          below="Shown"
          onBack={close}
          backIcon={CloseIcon}
        />
      </Sample>
      <Sample title="Long">
        <PushScreenHeader
          title="A title that is much longer than any phone is wide"
          subtitle="And a subtitle that says the same thing again"
          onBack={close}
        />
      </Sample>
    </Samples>
  );
}
