import { type ReactElement, type ReactNode, useCallback, useEffect, useRef, useState } from 'react';
import { showError } from '../popup/showError';
import { EmptyView } from './EmptyView';
import { RefreshState } from './RefreshState';
import { UnreadView } from './UnreadView';
import { useRenewal } from './useRenewal';
import { WaitingSign } from './WaitingSign';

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
 * record or a form takes `unread`, which stands there until something was read, and after a failure.
 * Without a store it shows `answer`. Who hears of a change calls `renew`: it was told as done, and no
 * failure says otherwise.
 */
export function useReading<Answer>(
  load: () => Promise<Answer>,
  { subject, nothing }: Options = {},
) {
  const [state, setState] = useState<'reading' | 'read' | 'failed'>('reading');
  const [answer, setAnswer] = useState<Answer>();
  const [isKnown, setKnown] = useState(false);
  const [error, setError] = useState<unknown>();
  const newest = useRef({ load, number: 0 });
  newest.current.load = load;
  // After the page has drawn it: what it says in its place isn't told again.
  useEffect(() => {
    if (error) showError(error);
  }, [error]);

  const take = useCallback((result: Answer) => {
    setAnswer(() => result);
    setKnown(true);
    setState('read');
  }, []);

  const read = useCallback(async () => {
    newest.current.number += 1;
    const { number } = newest.current;
    const isNewest = () => number === newest.current.number;
    setState('reading');
    setError(undefined);
    try {
      const result = await newest.current.load();
      if (isNewest()) take(result);
    } catch (reason) {
      if (!isNewest()) return;
      setState('failed');
      setError(reason);
    }
  }, [take]);

  const renew = useRenewal(async () => {
    const { number } = newest.current;
    const result = await load();
    if (number === newest.current.number) take(result);
  });

  // biome-ignore lint/correctness/useExhaustiveDependencies: another subject is read anew
  useEffect(() => {
    setAnswer(undefined);
    setKnown(false);
    read();
    return () => {
      newest.current.number += 1;
    };
  }, [read, subject]);

  const inPlace: Record<typeof state, ReactElement | null> = {
    reading: <WaitingSign />,
    read: <EmptyView desc={nothing} />,
    failed: <UnreadView error={error} onRetry={read} />,
  };
  const emptiness = inPlace[state];
  const unread = state === 'failed' || !isKnown ? emptiness : null;
  const list = {
    refreshState: REFRESH_STATES[state],
    onHeaderRefresh: read,
    ListEmptyComponent: emptiness,
  };
  const isReading = state === 'reading';
  /** Over what is known: a pull down shows it. */
  const isRefreshing = isReading && isKnown;
  return { answer, read, renew, isReading, isRefreshing, unread, emptiness, list };
}
