import { useEffect, useRef } from 'react';
import { DateUtl } from '../../core/numbers/DateUtl';
import { daysByNow } from './quickSpans';

const LOOK_MS = 60_000;

/** Lets a page that shows the days up to today go on with the new one when it stays open overnight. */
export function useNewDay(
  days: { start: string; end: string },
  follow: (start: string, end: string) => void,
) {
  const page = useRef({ days, follow });
  page.current = { days, follow };
  useEffect(() => {
    let day = DateUtl.currentDate();
    const timer = setInterval(() => {
      const today = DateUtl.currentDate();
      if (today === day) return;
      const { days, follow } = page.current;
      const { start, end } = daysByNow(days, day, today);
      if (end !== days.end) follow(start, end);
      day = today;
    }, LOOK_MS);
    return () => clearInterval(timer);
  }, []);
}
