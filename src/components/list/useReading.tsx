import { type ReactElement, type ReactNode, useCallback, useEffect, useRef, useState } from 'react';
import { ReadingShield } from '../popup/ReadingShield';
import { showError } from '../popup/showError';
import { beginReading } from '../popup/withLoading';
import { useLayout } from '../theme/DuoMeasuredLayout';
import { EmptyView } from './EmptyView';
import { RefreshState } from './RefreshState';
import { UnreadView } from './UnreadView';
import { useRenewal } from './useRenewal';

const REFRESH_STATES = {
  reading: RefreshState.HeaderRefreshing,
  read: RefreshState.Idle,
  failed: RefreshState.Failure,
};

interface Options {
  /** Of a page that may get another one while it is open: each is read anew. */
  subject?: unknown;
  /** Says that there are no rows, in the page's own words. */
  nothing?: ReactNode;
}

/**
 * Reads what a page without pages shows, once it opens:
 *
 *     const { list } = useReading(() => store.load());
 *     return <List data={store.rows} {...list} renderItem={…} />;
 *
 * The load rejects where it fails; the page tells it, and can read again. Rows outside of a `List` have
 * `emptiness` in their place: that there is nothing only once this is known. A page that shows one
 * record or a form takes `unread`, which stands there only after a failure. Without a store it shows
 * `answer`. Who hears of a change calls `renew`: it was told as done, and no failure says otherwise. A
 * reading `withLoading` leaves the back button free, and its sign goes with the page.
 */
export function useReading<Answer>(
  load: () => Promise<Answer>,
  { subject, nothing }: Options = {},
) {
  const [state, setState] = useState<'reading' | 'read' | 'failed'>('reading');
  const [answer, setAnswer] = useState<Answer>();
  const { left: pageLeft = 0 } = useLayout();
  const newest = useRef({ load, pageLeft, number: 0, leave() {} });
  Object.assign(newest.current, { load, pageLeft });

  const read = useCallback(async () => {
    newest.current.number += 1;
    const { number } = newest.current;
    const isNewest = () => number === newest.current.number;
    setState('reading');
    try {
      const { load, pageLeft } = newest.current;
      const { answer, leave } = beginReading(load, <ReadingShield pageLeft={pageLeft} />);
      newest.current.leave = leave;
      const result = await answer;
      if (!isNewest()) return;
      setAnswer(() => result);
      setState('read');
    } catch (error) {
      if (!isNewest()) return;
      setState('failed');
      showError(error);
    }
  }, []);

  const renew = useRenewal(async () => {
    const { number } = newest.current;
    const result = await load();
    if (number !== newest.current.number) return;
    setAnswer(() => result);
    setState('read');
  });

  // biome-ignore lint/correctness/useExhaustiveDependencies: another subject is read anew
  useEffect(() => {
    setAnswer(undefined);
    read();
    return () => {
      newest.current.number += 1;
      newest.current.leave();
    };
  }, [read, subject]);

  const unread = state === 'failed' ? <UnreadView onRetry={read} /> : null;
  const emptiness: ReactElement | null = state === 'read' ? <EmptyView desc={nothing} /> : unread;
  const list = {
    refreshState: REFRESH_STATES[state],
    onHeaderRefresh: read,
    ListEmptyComponent: emptiness,
  };
  return { answer, read, renew, isReading: state === 'reading', unread, emptiness, list };
}
