import { tint } from '../theme/tint';

const divider = { background: tint(0x24325a96) };

/** The line between two rows of an accent surface. */
export function AccentDivider() {
  return <hr style={divider} />;
}
