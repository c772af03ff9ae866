import { Sample, Samples } from '../gallery/samples';
import { HeroSurface } from './hero_surface';

const roles = [
  ['display-large', '12.345 ZANO'],
  ['display-medium', 'Display medium'],
  ['display-small', 'Display small'],
  ['headline-large', 'Headline large'],
  ['headline-medium', 'Headline medium'],
  ['headline-small', 'Headline small'],
  ['title-large', 'Title large'],
  ['title-medium', 'Title medium'],
  ['title-small', 'Title small'],
  ['body-large', 'Body large: your coins are yours alone.'],
  ['body-medium', 'Body medium: nobody else can move them.'],
  ['body-small', 'Body small: keep your phrase offline.'],
  ['label-large', 'Label large'],
  ['label-medium', 'Label medium'],
  ['label-small', 'Label small'],
] as const;

const colors = [
  'primary-light',
  'primary',
  'glow',
  'primary-dark',
  'deep',
  'dark-shade-3',
  'dark-shade-2',
  'dark-shade-1',
];

export default function Theme() {
  return (
    <>
      <header className="app-bar">
        <span />
        App bar
      </header>
      <Samples>
        <div style={{ display: 'grid', gridTemplateColumns: 'repeat(8, 1fr)', height: 32 }}>
          {colors.map((color) => (
            <span key={color} style={{ background: `var(--accent-${color})` }} />
          ))}
        </div>
        <Sample title="Hero surface">
          <HeroSurface style={{ height: 140, padding: 20, borderRadius: 24 }}>
            <p className="display-large">$1,204</p>
          </HeroSurface>
        </Sample>
        <div>
          {roles.map(([role, text]) => (
            <p key={role} className={role}>
              {text}
            </p>
          ))}
        </div>
        <Sample title="Card and divider">
          <section className="card" style={{ padding: 16 }}>
            <p className="title-medium">Node</p>
            <hr style={{ margin: '12px 0' }} />
            <p className="body-medium">Connected</p>
          </section>
        </Sample>
        <Sample title="Dialog">
          <section className="dialog">
            <h2>Leave this page?</h2>
            <p>What you have typed is lost.</p>
            <div style={{ display: 'flex', justifyContent: 'end', marginTop: 24 }}>
              <button type="button" className="text-button" data-ripple>
                Cancel
              </button>
              <button type="button" className="filled-button" data-ripple>
                Leave
              </button>
            </div>
          </section>
        </Sample>
        <Sample title="Raised button">
          <button type="button" className="raised-button" data-ripple>
            Save
          </button>
        </Sample>
        <Sample title="Raised button, disabled">
          <button type="button" className="raised-button" disabled>
            Save
          </button>
        </Sample>
      </Samples>
    </>
  );
}
