import type { EventEmitter } from 'node:events';

const QUIET_MS = 60_000;

const told = new Map<string, number>();

/** Phones break off all day, and strangers can as often as they like: each kind is written down once a minute. */
export function tellOfError(error: NodeJS.ErrnoException | string, where = 'A connection') {
  const kind = typeof error === 'string' ? error : (error.code ?? error.message);
  if (Date.now() < (told.get(kind) ?? 0)) return;
  if (told.size > 100) told.clear();
  told.set(kind, Date.now() + QUIET_MS);
  console.error(`${where}:`, error);
}

/** Without a listener an error ends the process, and all tills with it. */
export const hearErrors = (connection: EventEmitter) =>
  connection.on('error', (error) => tellOfError(error));
