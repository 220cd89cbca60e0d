/*
 * Counts bills up by unit, letters and day: the first for `A` on 2026-12-24 is `A2612240001`.
 */
import type { Session } from '../people/session';
import { run, value } from './db';

export function nextBillNo(letters: string, proDate: string, { unitId }: Session) {
  const day = proDate.slice(2, 10).replaceAll('-', '');
  const name = `${unitId} ${letters}${day}`;
  // A missing counter starts at 1.
  run('INSERT INTO counter VALUES(?, 1) ON CONFLICT DO UPDATE SET num = num + 1', name);
  const number = value('SELECT num FROM counter WHERE name = ?', name);
  return `${letters}${day}${String(number).padStart(4, '0')}`;
}
