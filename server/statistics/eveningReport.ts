/*
 * Sets up two daily jobs for a kind of report: one at 22 writes a message for each report of the
 * day, the other at 0 works the same day out again and replaces contents that have changed. They
 * share nothing but the marks stored on the messages.
 */
import { daily } from '../core/background/daily';
import type { Session } from '../core/people/session';
import { insert, type Rec, records, update } from '../core/records/record';
import { shifted } from '../customer/crowds';

type Report = Pick<Rec<'message'>, 'userId' | 'title' | 'content'>;

/** Has people of a shop told in the evening how the day went. What is sold later stands there in the morning. */
export function eveningReport(
  name: string,
  tagOne: string,
  reportsOf: (session: Session, day: string) => Report[],
) {
  // The night job finds the messages by these marks, so each kind of report needs a tagOne of its
  // own.
  const told = (day: string) => ({ tagOne, proDate: day });
  daily({
    name,
    hour: 22,
    isOfShop: true,
    work(session, day) {
      const { shopId } = session;
      for (const report of reportsOf(session, day))
        insert('message', { ...report, ...told(day), shopId, readFlag: 0 }, session);
    },
  });
  daily({
    name: `${name}Completed`,
    hour: 0,
    isOfShop: true,
    work(session, today) {
      const day = shifted(today, -1);
      const { shopId } = session;
      const written = records('message', { ...told(day), shopId }, session);
      // If nothing was written in the evening, nothing is worked out either.
      const whole = written.length ? reportsOf(session, day) : [];
      for (const { id, userId, content: former } of written) {
        // Somebody who no longer gets a report keeps the former text.
        const content = whole.find((report) => report.userId === userId)?.content ?? former;
        if (content !== former) update('message', id, { content }, session);
      }
    },
  });
}
