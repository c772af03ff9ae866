import { type RefObject, useEffect, useRef, useState } from 'react';

interface Growing<Mark extends HTMLElement> {
  /** How much of it is there. */
  readonly shown: number;
  /** Belongs onto an empty element right behind it. */
  readonly endRef: RefObject<Mark | null>;
}

/**
 * Strangers can send a megabyte of text and thousands of fields. There is only as much of it as people have scrolled to;
 * the rest comes before they reach its place.
 */
export function useGrowing<Mark extends HTMLElement>(total: number, first: number): Growing<Mark> {
  const endRef = useRef<Mark>(null);
  const [wanted, setWanted] = useState(first);
  const shown = Math.min(wanted, total);
  useEffect(() => {
    const end = endRef.current;
    if (!end || shown === total) {
      return;
    }
    const observer = new IntersectionObserver(([entry]) => entry?.isIntersecting && setWanted(shown * 2), {
      scrollMargin: '800px',
    });
    observer.observe(end);
    return () => observer.disconnect();
  }, [shown, total]);
  return { shown, endRef };
}
