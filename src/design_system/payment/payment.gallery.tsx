/*
 * Lays out the parts of the payment screens with fixed data, one sample for each group: action
 * bars, recipient cards, info rows, the dock at the foot of a form and a sheet. The data leans to
 * extremes, such as very long names, addresses and figures, so that wrapping and clipping show.
 * Nothing here keeps state or reacts to a press.
 */
import { FigureWithApprox } from '../figures/figure_with_approx';
import { Sample, Samples } from '../gallery/samples';
import { SendIcon } from '../icons/icons';
import { SendCtaBar } from './send_cta_bar';
import { SendDockHalf } from './send_dock_half';
import { SendDockPanel } from './send_dock_panel';
import { SendInfoCard } from './send_info_card';
import { SendInfoRow } from './send_info_row';
import { SendRecipientCard } from './send_recipient_card';
import { SendSheetShell } from './send_sheet_shell';

/**
 * Does nothing, but whether it is passed matters: the first "Review" bar and the busy one get no
 * handler, the others do.
 */
const press = () => {};
/**
 * Widens a block by 20 pixels on both sides. The sheet sample spreads it into a larger style
 * object, so it must stay a plain style.
 */
const toTheEdges = { margin: '0 -20px' };
const longName = 'Somebody whose name is much longer than any phone is wide';
/**
 * The same long address appears without and with a save handler, under an alias and under a name,
 * so those cards differ only in these props.
 */
const address =
  'ZxBvJDuQjMG9R2j4WnYUhBYNrwZPwuyXrC7FHdVmWqaESgowDvgfWtiXeNGu8Px9B24pkmjsA39fzSSiEQG1ekB225ZnrMTBp';

export default function Payment() {
  // The sheet is 240 high, while its 12 rows take 12 × 24 = 288 pixels in padding alone, so its
  // content can't fit. The row names double as React keys and must stay distinct.
  return (
    <Samples>
      <Sample title="Calls to action">
        <div style={toTheEdges}>
          <SendCtaBar label="Review" />
          <SendCtaBar label="Confirm & send" leadingSvg={<SendIcon size={22} />} onPressed={press} />
          <SendCtaBar
            label="Sending…"
            leadingSvg={<SendIcon size={22} />}
            busy
            hint="Usually takes a minute"
          />
          <SendCtaBar
            label="Try again"
            onPressed={press}
            hint="Not enough funds to cover this amount plus the network fee. Try a smaller amount or a slower fee."
            isHintError
            secondaryLabel="Send another"
            onSecondary={press}
          />
        </div>
      </Sample>
      <Sample title="Recipients">
        <div style={{ display: 'grid', gridTemplateColumns: 'minmax(0, 1fr)', gap: 12 }}>
          <SendRecipientCard keyPrefix="plain" address={address} />
          <SendRecipientCard keyPrefix="short" address="0x1234567890abcdef" onSave={press} />
          <SendRecipientCard keyPrefix="new" address={address} onSave={press} />
          <SendRecipientCard
            keyPrefix="alias"
            address={address}
            alias="abcdefghijklmnopqrstuvwxy"
            onSave={press}
          />
          <SendRecipientCard keyPrefix="known" address={address} name={longName} />
        </div>
      </Sample>
      <Sample title="What it is made of">
        <SendInfoCard>
          <SendInfoRow label="Network">Bitcoin Cash</SendInfoRow>
          <SendInfoRow label="Network fee" hint="Normal">
            <FigureWithApprox figure="0.000000000000001234 ETH" approx="≈ $1,234,567.89" />
          </SendInfoRow>
          <SendInfoRow label="Recipient gets" hint="This token takes a fee on every transfer.">
            <FigureWithApprox figure="123,456,789,012,345.1234 GOVERNANCE" />
          </SendInfoRow>
          <SendInfoRow label="Total" isEmphasized>
            <FigureWithApprox figure="20,999,999.12345678 BTC" />
          </SendInfoRow>
        </SendInfoCard>
      </Sample>
      <Sample title="The foot of a form">
        <div style={toTheEdges}>
          <SendDockPanel
            left={<SendDockHalf>0.01 ZANO</SendDockHalf>}
            right={<SendDockHalf>A name that needs more room than half of a phone</SendDockHalf>}
          >
            <SendCtaBar
              label="Review"
              onPressed={press}
              backdrop={SendDockPanel.surface}
              padding="6px 20px 8px"
            />
          </SendDockPanel>
        </div>
      </Sample>
      <Sample title="A sheet">
        <div style={{ ...toTheEdges, display: 'grid', height: 240 }}>
          <SendSheetShell title="Choose an asset" subtitle="What doesn't fit scrolls.">
            {Array.from({ length: 12 }, (_, index) => `Asset ${index + 1}`).map((name) => (
              <p key={name} style={{ padding: '12px 0' }}>
                {name}
              </p>
            ))}
          </SendSheetShell>
        </div>
      </Sample>
    </Samples>
  );
}
