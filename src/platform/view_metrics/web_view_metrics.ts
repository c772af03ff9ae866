import { ValueNotifier } from '#/toolkit/change_notifier';
import type { ViewMetricsValue } from './view_metrics';

const usualFontSize = 16;

/**
 * Measures an unseen element that is one letter of the person's own font size wide and as thick at its edges as
 * the system's bars: the browser tells neither in any other way.
 */
export class WebViewMetrics extends ValueNotifier<ViewMetricsValue> {
  constructor() {
    const probe = createProbe();
    document.body.append(probe);
    const reducedMotion = matchMedia('(prefers-reduced-motion: reduce)');
    super(measure(probe, reducedMotion));
    const update = () => {
      this.value = measure(probe, reducedMotion);
    };
    new ResizeObserver(update).observe(probe, { box: 'border-box' });
    reducedMotion.addEventListener('change', update);
    window.visualViewport?.addEventListener('resize', update);
    window.addEventListener('resize', update);
  }
}

function measure(probe: HTMLElement, reducedMotion: MediaQueryList): ViewMetricsValue {
  const style = getComputedStyle(probe);
  return {
    safeArea: {
      top: Number.parseFloat(style.paddingTop),
      right: Number.parseFloat(style.paddingRight),
      bottom: Number.parseFloat(style.paddingBottom),
      left: Number.parseFloat(style.paddingLeft),
    },
    keyboardHeight: keyboardHeight(),
    textScale: Number.parseFloat(style.fontSize) / usualFontSize,
    // No browser tells whether the system draws its own text bold.
    boldText: false,
    reducedMotion: reducedMotion.matches,
  };
}

function createProbe(): HTMLElement {
  const probe = document.createElement('div');
  probe.ariaHidden = 'true';
  Object.assign(probe.style, {
    position: 'fixed',
    visibility: 'hidden',
    pointerEvents: 'none',
    boxSizing: 'content-box',
    fontSize: 'medium',
    width: '1em',
    height: '1em',
    paddingTop: 'env(safe-area-inset-top, 0px)',
    paddingRight: 'env(safe-area-inset-right, 0px)',
    paddingBottom: 'env(safe-area-inset-bottom, 0px)',
    paddingLeft: 'env(safe-area-inset-left, 0px)',
  });
  return probe;
}

/** The keyboard covers the page without making it smaller; only the part that is seen shrinks. */
function keyboardHeight(): number {
  const seen = window.visualViewport;
  if (!seen) {
    return 0;
  }
  return Math.max(0, Math.round(document.documentElement.clientHeight - seen.height * seen.scale));
}
