/*
 * Shows the buttons, toggles and segmented controls in their different states: with icons, busy,
 * disabled, and with labels too long for one line. The component holds two values, one for the
 * toggles and one for the segments, and passes them down with their setters. The other controls
 * get a handler that does nothing, or none where they are to appear disabled.
 */
import { useState } from 'react';
import { Sample, Samples } from '../gallery/samples';
import { ArrowUpRightIcon } from '../icons/icons';
import { SideBySide } from '../layout/side_by_side';
import { GlassButton } from './glass_button';
import { GradientToggle } from './gradient_toggle';
import { HeaderCircleButton } from './header_circle_button';
import { SegmentedPillControl } from './segmented_pill_control';
import { ZareriCtaButton } from './zareri_cta_button';

/**
 * Does nothing, but has to be passed: a button without a handler is shown as disabled.
 */
const press = () => {};
/**
 * Meant to overflow at any phone width, alone as well as in half a row.
 */
const longLabel = 'A label that is much longer than any phone is wide';

export default function Buttons() {
  // Two toggles show this one value, the second one inverted. While it is true, "Silence" is off;
  // tapping that asks for true, which stores false, and so "Notifications" goes off as "Silence"
  // goes on.
  const [isOn, setOn] = useState(true);
  // Both segmented controls read and set this index, so tapping "Transparent" also moves the
  // shorter one to "Receive".
  const [segment, setSegment] = useState(0);
  // `SideBySide` appears twice, with labels that fit next to each other and with one that can't,
  // so that both of its layouts can be compared. The toggle named "Fixed" has no handler and
  // therefore keeps its value.
  return (
    <Samples>
      <Sample title="Call to action">
        <ZareriCtaButton label="Continue" onPressed={press} />
      </Sample>
      <Sample title="With icons, long">
        <ZareriCtaButton
          label="Send 1,234.123456789 jitoSOL"
          leadingSvg={<ArrowUpRightIcon size={22} />}
          trailingSvg={<ArrowUpRightIcon size={22} />}
          onPressed={press}
        />
      </Sample>
      <Sample title="Busy, disabled">
        <ZareriCtaButton label="Sending" busy />
      </Sample>
      <Sample title="Glass, primary">
        <GlassButton label="Create wallet" expand onPressed={press} />
      </Sample>
      <Sample title="Glass, secondary, one beside the other">
        <SideBySide>
          <GlassButton
            label="Explorer"
            variant="secondary"
            icon={<ArrowUpRightIcon size={20} />}
            onPressed={press}
          />
          <GlassButton
            label="Share"
            variant="secondary"
            icon={<ArrowUpRightIcon size={20} />}
            onPressed={press}
          />
        </SideBySide>
      </Sample>
      <Sample title="Glass, secondary, too long for that">
        <SideBySide>
          <GlassButton label={longLabel} variant="secondary" onPressed={press} />
          <GlassButton label="Share" variant="secondary" onPressed={press} />
        </SideBySide>
      </Sample>
      <Sample title="Glass, disabled, long">
        <GlassButton label={longLabel} variant="secondary" icon={<ArrowUpRightIcon size={20} />} expand />
      </Sample>
      <Sample title="Toggle on and off, disabled">
        <div style={{ display: 'flex', gap: 16 }}>
          <GradientToggle value={isOn} onChanged={setOn} semanticLabel="Notifications" />
          <GradientToggle value={!isOn} onChanged={(value) => setOn(!value)} semanticLabel="Silence" />
          <GradientToggle value semanticLabel="Fixed" />
        </div>
      </Sample>
      <Sample title="Segments">
        <SegmentedPillControl selectedIndex={segment} labels={['Send', 'Receive']} onChanged={setSegment} />
      </Sample>
      <Sample title="Segments, long">
        <SegmentedPillControl
          selectedIndex={segment}
          labels={['Shielded', 'Transparent', 'Everything']}
          onChanged={setSegment}
        />
      </Sample>
      <Sample title="Header button">
        <HeaderCircleButton semanticLabel="Open" onTap={press}>
          <ArrowUpRightIcon size={22} />
        </HeaderCircleButton>
      </Sample>
    </Samples>
  );
}
