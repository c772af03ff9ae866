import type { Cancel } from '../cancel';
import type { ViewMetrics, ViewMetricsValue } from './view_metrics';

const usualFontSize = 16;

/**
 * Measures an unseen element that is one letter of the person's own font size wide and as thick at its edges as
 * the system's bars: the browser tells neither in any other way.
 */
export class WebViewMetrics implements ViewMetrics {
  readonly #probe = createProbe();
  readonly #reducedMotion = matchMedia('(prefers-reduced-motion: reduce)');
  readonly #listeners = new Set<(value: ViewMetricsValue) => void>();
  #value: ViewMetricsValue;

  constructor() {
    document.body.append(this.#probe);
    this.#value = this.#measure();
    const update = () => this.#update();
    new ResizeObserver(update).observe(this.#probe, { box: 'border-box' });
    this.#reducedMotion.addEventListener('change', update);
    window.visualViewport?.addEventListener('resize', update);
    window.addEventListener('resize', update);
  }

  get value(): ViewMetricsValue {
    return this.#value;
  }

  onChange(listener: (value: ViewMetricsValue) => void): Cancel {
    this.#listeners.add(listener);
    return () => this.#listeners.delete(listener);
  }

  #update(): void {
    const value = this.#measure();
    if (JSON.stringify(value) === JSON.stringify(this.#value)) {
      return;
    }
    this.#value = value;
    for (const listener of [...this.#listeners]) {
      listener(value);
    }
  }

  #measure(): ViewMetricsValue {
    const style = getComputedStyle(this.#probe);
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
      reducedMotion: this.#reducedMotion.matches,
    };
  }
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
