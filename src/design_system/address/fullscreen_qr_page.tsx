/*
 * Shows a QR code over the whole screen, as if the small card had grown into it, and lets it
 * shrink back on closing. `flight` measures the small card and the large card's place, and the
 * transform between them is the "away" end of the motion in both directions. While the page is
 * mounted the screen is at full brightness and the small card is invisible. That card must keep
 * its layout meanwhile, because the way back is measured from it again.
 */
import { type ReactNode, useEffect, useLayoutEffect, useRef } from 'react';
import { AppLogger } from '#/core/utils/logger';
import { KitMessages } from '#/l10n/kit_messages';
import { deviceToken } from '#/platform/device';
import { sl } from '#/toolkit/locator';
import { type Motion, moveIn, moveOut } from '#/toolkit/navigation/motion';
import { useRoute } from '#/toolkit/navigation/use_route';
import { useRouteMotion } from '#/toolkit/navigation/use_route_motion';
import styles from './fullscreen_qr_page.module.css';
import { linearQrRectTween } from './linear_qr_rect_tween';
import { QrHeroCard } from './qr_hero_card';

export interface FullscreenQr {
  readonly data: string;
  /** The small card that it grows from carries the same one in `data-hero`. */
  readonly heroTag: string;
  readonly centerLogo: ReactNode;
}

const enterMs = 360;
const exitMs = 300;

export function FullscreenQrPage({ data, heroTag, centerLogo }: FullscreenQr) {
  const route = useRoute();
  const shade = useRef<HTMLDivElement>(null);
  const card = useRef<HTMLDivElement>(null);
  useFullBrightness();
  useHiddenHero(heroTag);
  // `flight` is called inside these callbacks, not during render, so the way out leads to where
  // the small card is by then, for instance after the screen was turned.
  useRouteMotion(
    () =>
      Promise.all([
        moveIn(shade.current, fade(enterMs)),
        moveIn(card.current, flight(card.current, heroTag, enterMs)),
      ]),
    () =>
      Promise.all([
        moveOut(shade.current, fade(exitMs)),
        moveOut(card.current, flight(card.current, heroTag, exitMs)),
      ]),
  );
  return (
    <div className={styles.page}>
      <div ref={shade} className={styles.shade} />
      <div className={styles.place}>
        <div ref={card} className={styles.card}>
          <QrHeroCard data={data} size="clamp(220px, 82cqmin, 380px)" centerLogo={centerLogo} />
        </div>
      </div>
      <button
        type="button"
        className={styles.close}
        aria-label={KitMessages.close}
        data-takes-focus
        data-key="fullscreen_qr_close"
        onClick={() => route.close()}
      />
    </div>
  );
}

/**
 * Raised once per mount and handed back with `null` on unmount. A failure is only logged, so the
 * code is shown even where brightness can't be set.
 */
function useFullBrightness(): void {
  useEffect(() => {
    const { screen } = sl.get(deviceToken);
    screen.setBrightness(1).catch((error) => AppLogger.w(`Failed to boost screen brightness: ${error}`));
    return () => {
      screen
        .setBrightness(null)
        .catch((error) => AppLogger.w(`Failed to restore screen brightness: ${error}`));
    };
  }, []);
}

/** It seems to be the same card, so its old place is empty meanwhile. */
function useHiddenHero(tag: string): void {
  // A layout effect runs before the browser paints, so the small card isn't seen together with the
  // large one. The cleanup restores the very element that was hidden, without searching again.
  useLayoutEffect(() => {
    const hero = findHero(tag);
    // Not "hidden", which could not take the focus back.
    hero?.style.setProperty('opacity', '0');
    return () => {
      hero?.style.removeProperty('opacity');
    };
  }, [tag]);
}

/**
 * The tag goes into the selector as it is, so it must not contain double quotes or backslashes. Of
 * several matches the first in the document counts.
 */
function findHero(tag: string): HTMLElement | null {
  return document.querySelector(`[data-hero="${tag}"]`);
}

function fade(duration: number): Motion {
  return { away: { opacity: 0 }, duration, easing: 'linear' };
}

/** Without the small card there is nowhere to come from, and the code only fades. */
function flight(card: HTMLElement | null, heroTag: string, duration: number): Motion {
  const hero = findHero(heroTag)?.getBoundingClientRect();
  // The card itself may still be on its way.
  const place = card?.parentElement?.getBoundingClientRect();
  if (!hero || !place) {
    return fade(duration);
  }
  const away = { transform: linearQrRectTween(hero, place) };
  return { away, duration, easing: 'cubic-bezier(0.4, 0, 0.2, 1)' };
}
