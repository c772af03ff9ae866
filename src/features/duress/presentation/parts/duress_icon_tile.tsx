import type { Icon } from '#/design_system/icons/create_icon';
import { tint } from '#/design_system/theme/tint';
import styles from './duress_icon_tile.module.css';

/** The colours mean the same on all duress screens. */
export type DuressTone = 'plain' | 'on' | 'warning';

interface DuressIconTileProps {
  readonly icon: Icon;
  readonly tone?: DuressTone;
}

const fill = { '--plain': tint(0x5c1e4a8c) };

/** At the head of a row. */
export function DuressIconTile({ icon: TileIcon, tone = 'plain' }: DuressIconTileProps) {
  return (
    <span className={styles.tile} style={fill} data-tone={tone}>
      <TileIcon size={20} />
    </span>
  );
}
