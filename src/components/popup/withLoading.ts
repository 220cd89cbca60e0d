import type { ReactNode } from 'react';
import { Toast } from './Toast';

/** What a page reads may be left, unlike a save: `shield` leaves its way back free. */
interface Reading {
  shield: ReactNode;
}

const running = new Set<{ reading?: Reading }>();
let beginning: Reading | undefined;

function end(works: Iterable<{ reading?: Reading }>) {
  const { size } = running;
  for (const work of works) running.delete(work);
  if (size && !running.size) Toast.endLoading();
}

/**
 * Shows that something goes on, and blocks the screen, until the work is done or has failed. With work
 * in two panes at once the sign stays until both are done.
 */
export async function withLoading<Result>(
  work: () => Promise<Result>,
  text?: string,
): Promise<Result> {
  const own = { reading: beginning };
  running.add(own);
  const mayLeave = [...running].every(({ reading }) => reading);
  Toast.loading(text, mayLeave ? own.reading?.shield : undefined);
  try {
    return await work();
  } finally {
    end([own]);
  }
}

/** For `useReading`: the sign that `load` begins with goes when the page is left. */
export function beginReading<Answer>(load: () => Promise<Answer>, shield: ReactNode) {
  const reading = { shield };
  beginning = reading;
  try {
    const answer = load();
    return { answer, leave: () => end([...running].filter((work) => work.reading === reading)) };
  } finally {
    beginning = undefined;
  }
}
