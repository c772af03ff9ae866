import { type RefObject, useLayoutEffect, useRef, useState } from 'react';
import { TextRuler } from './text_ruler';

export interface TextRoom {
  readonly width: number;
  readonly ruler: TextRuler;
}

interface MeasuredText {
  /** For the element that the text has to fit into. */
  readonly area: RefObject<HTMLSpanElement | null>;
  /** For a `TextSample` in the text's style. */
  readonly sample: RefObject<HTMLSpanElement | null>;
  /** Null while the area isn't laid out. */
  readonly room: TextRoom | null;
}

/** Known before the first frame. It follows the room, the font's arrival and the person's text size. */
export function useTextRoom(): MeasuredText {
  const area = useRef<HTMLSpanElement>(null);
  const sample = useRef<HTMLSpanElement>(null);
  const [room, setRoom] = useState<TextRoom | null>(null);
  useLayoutEffect(() => {
    const [areaElement, sampleElement] = [area.current, sample.current];
    if (!areaElement || !sampleElement) {
      return;
    }
    let last = '';
    const measure = () => {
      const width = widthOf(areaElement);
      const sizes = `${width} ${widthOf(sampleElement)}`;
      if (width > 0 && sizes !== last) {
        last = sizes;
        setRoom({ width, ruler: new TextRuler(sampleElement) });
      }
    };
    measure();
    const observer = new ResizeObserver(measure);
    observer.observe(areaElement);
    observer.observe(sampleElement);
    return () => observer.disconnect();
  }, []);
  return { area, sample, room };
}

/** With its fraction, and the same whatever transform moves the page. */
function widthOf(element: Element): number {
  return Number.parseFloat(getComputedStyle(element).width);
}
