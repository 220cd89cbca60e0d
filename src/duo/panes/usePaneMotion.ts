import { useEffect, useRef, useState } from 'react';
import { stillness } from '../../platform/stillness';
import { pagesOver, type Shown } from './pagesOver';
import type { Place } from './resolvePanes';

/** Short enough for somebody who serves a queue. */
export const MOTION_MS = { arriving: 200, leaving: 140 };

interface Motion {
  arriving: string[];
  /** Closed already: only their picture is still there. */
  leaving: string[];
  /** What stays in sight below, until something has come over it. */
  beneath: ReadonlyMap<string, Place>;
}

const rest: Motion = { arriving: [], leaving: [], beneath: new Map() };

const isMoving = ({ arriving, leaving }: Motion) => arriving.length + leaving.length > 0;

/** What comes or goes after the last change of the stack. The next change ends it at once. */
export function usePaneMotion(shown: Shown) {
  const drawn = useRef(shown);
  useEffect(() => {
    drawn.current = shown;
  });

  const order = shown.keys.join();
  const [last, setLast] = useState({ order, former: shown, motion: rest });
  let now = last;
  if (order !== last.order) {
    const former = drawn.current;
    now = { order, former, motion: stillness.isWanted ? rest : motionBetween(former, shown) };
    setLast(now);
  }

  const { former, motion } = now;
  useEffect(() => {
    if (!isMoving(motion)) return;
    // Not the last frame: a browser draws none in a tab that nobody sees.
    const timer = setTimeout(
      () => setLast((latest) => ({ ...latest, motion: rest })),
      motion.arriving.length ? MOTION_MS.arriving : MOTION_MS.leaving,
    );
    return () => clearTimeout(timer);
  }, [motion]);

  return {
    ...motion,
    keys: withLeaving(shown.keys, former.keys, motion.leaving),
    /** Shows what lies under a page for as long as a finger pushes it aside. */
    uncover: (beneath: Motion['beneath']) =>
      setLast((latest) => ({ ...latest, motion: { ...rest, beneath } })),
    /** What came or went meanwhile goes on. */
    cover: () =>
      setLast((latest) => (isMoving(latest.motion) ? latest : { ...latest, motion: rest })),
  };
}

function motionBetween(former: Shown, shown: Shown): Motion {
  const arriving = pagesOver(former, shown);
  const leaving = pagesOver(shown, former);
  return { arriving, leaving, beneath: arriving.length ? former.places : rest.beneath };
}

/** All in the order in which they lie over one another. */
function withLeaving(keys: string[], former: string[], leaving: string[]) {
  const all = [...keys];
  for (const key of leaving) {
    const below = former.slice(0, former.indexOf(key)).findLast((other) => all.includes(other));
    all.splice(all.indexOf(below ?? '') + 1, 0, key);
  }
  return all;
}
