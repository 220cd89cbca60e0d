import { type ReactElement, useCallback, useEffect, useRef, useState } from 'react';
import { showError } from '../popup/showError';
import { EmptyView } from './EmptyView';
import { UnreadView } from './UnreadView';

/**
 * Reads what a page without pages shows, once it opens:
 *
 *     const { read, emptiness } = useReading(() => store.load());
 *
 * `emptiness` is what there is to say where no rows are: that there is nothing only once this is known.
 */
export function useReading(load: () => Promise<unknown>) {
  const [state, setState] = useState<'reading' | 'read' | 'failed'>('reading');
  const newest = useRef({ load, number: 0 });
  newest.current.load = load;

  const read = useCallback(async () => {
    newest.current.number += 1;
    const { number } = newest.current;
    const finish = (next: typeof state) => number === newest.current.number && setState(next);
    setState('reading');
    try {
      await newest.current.load();
      finish('read');
    } catch (error) {
      if (finish('failed') !== false) showError(error);
    }
  }, []);

  useEffect(() => {
    read();
    return () => {
      newest.current.number += 1;
    };
  }, [read]);

  const emptiness: Record<typeof state, ReactElement | null> = {
    reading: null,
    read: <EmptyView />,
    failed: <UnreadView onRetry={read} />,
  };
  return { read, isReading: state === 'reading', emptiness: emptiness[state] };
}
