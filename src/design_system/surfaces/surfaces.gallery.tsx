/*
 * Shows the surfaces of the design system as titled samples with fixed texts. The two samples with
 * rows share `Details` and take a padding of 0, since each of its rows brings 16px of its own and
 * the dividers are then not inset by the surface. The only state is the shape of the surface that
 * can be tapped.
 */
import { useState } from 'react';
import { FigureWithApprox } from '../figures/figure_with_approx';
import { Sample, Samples } from '../gallery/samples';
import { AccentDivider } from './accent_divider';
import { AccentFieldLabel } from './accent_field_label';
import { AccentSurface } from './accent_surface';
import { CountryFlagBadge } from './country_flag_badge';
import { GlassCard } from './glass_card';

/**
 * `as const` makes each row a tuple of three, which is what lets `Details` take it apart into
 * label, figure and approximation. The label is also the React key, so no two rows may share one.
 */
const details = [
  ['Network fee', '0.01 ZANO', '≈ $0.08'],
  ['Total', '12,345.67891234 ZANO', '≈ $123,456.78'],
] as const;

/**
 * A divider comes before each row but the first, so two rows get one divider and none lies at an
 * outer edge. `minWidth: 0` lets the figure's column become narrower than its text; without it a
 * long amount could push the row beyond its surface.
 */
function Details() {
  return details.map(([label, figure, approx], index) => (
    <div key={label}>
      {index > 0 && <AccentDivider />}
      <div className="label-large" style={{ display: 'flex', gap: 12, padding: 16 }}>
        <span className="body-medium">{label}</span>
        <div style={{ flex: 1, minWidth: 0 }}>
          <FigureWithApprox figure={figure} approx={approx} />
        </div>
      </div>
    </div>
  ));
}

export default function Surfaces() {
  // False draws the row with "14px 16px", true the card with 24; each tap flips it. The same
  // `AccentSurface` stays in place and only gets other props, so React updates it instead of
  // mounting a new one.
  const [isCard, setCard] = useState(false);
  return (
    <Samples>
      <Sample title="Card">
        <AccentSurface variant="card" padding={20}>
          <AccentFieldLabel text="Staked" />
          <p className="headline-medium">1,234.5 SOL</p>
        </AccentSurface>
      </Sample>
      <Sample title="Card with rows">
        <AccentSurface variant="card" padding={0}>
          <Details />
        </AccentSurface>
      </Sample>
      <Sample title="Row">
        <AccentSurface variant="row" padding="14px 16px">
          <span className="title-medium">Everyday wallet</span>
        </AccentSurface>
      </Sample>
      <Sample title="Row that is a button and becomes a card">
        <AccentSurface
          variant={isCard ? 'card' : 'row'}
          padding={isCard ? 24 : '14px 16px'}
          onTap={() => setCard(!isCard)}
        >
          <span className="title-medium">Everyday wallet</span>
        </AccentSurface>
      </Sample>
      <Sample title="Glass card">
        <GlassCard>
          <h3 className="title-medium">Private note</h3>
          <p className="body-medium">Only you can read this.</p>
        </GlassCard>
      </Sample>
      <Sample title="Glass card with rows">
        <GlassCard padding={0}>
          <Details />
        </GlassCard>
      </Sample>
      <Sample title="Countries: known, unknown, none">
        <div style={{ display: 'flex', gap: 12, alignItems: 'center' }}>
          <CountryFlagBadge countryCode="de" semanticLabel="Germany" />
          <CountryFlagBadge countryCode="US" semanticLabel="United States" />
          <CountryFlagBadge countryCode="XX" semanticLabel="Unknown country" />
          <CountryFlagBadge countryCode={null} semanticLabel="Unknown country" />
        </div>
      </Sample>
    </Samples>
  );
}
