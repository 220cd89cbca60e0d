import { useCallback, useEffect, useRef } from 'react';
import { loadInBackground } from '../../core/loading/loadAgain';

/**
 * Gives what all events that a page follows may call to read anew what it shows. What fails is tried again
 * later, once for all of them, and never for a page that was left: its record may be no more.
 */
export function useRenewal(read: () => Promise<unknown>) {
  const page = useRef({ read, isOpen: true });
  page.current.read = read;

  useEffect(() => {
    page.current.isOpen = true;
    return () => {
      page.current.isOpen = false;
    };
  }, []);

  const readAnew = useCallback(async () => {
    if (page.current.isOpen) await page.current.read();
  }, []);
  return useCallback(() => loadInBackground(readAnew), [readAnew]);
}
