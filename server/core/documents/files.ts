import { randomUUID } from 'node:crypto';
import { noteExport } from '../background/tasks';
import type { Session } from '../people/session';
import { row, run } from '../records/db';
import { type Table, toCsv } from '../records/tables';
import { say } from '../texts/say';
import { toPdf } from './pdf';

interface StoredFile {
  type: string;
  content: Uint8Array;
}

/** Stores a file and gives the address of its download: who isn't told it can't guess it. */
function saveFile(name: string, type: string, content: Uint8Array, session: Session) {
  const id = randomUUID();
  // The database takes none but plain bytes where a test has a browser's.
  run('INSERT INTO file VALUES(?, ?, ?)', id, type, Uint8Array.from(content));
  const path = `/file/${id}/${encodeURIComponent(name)}`;
  noteExport(name, path, session);
  return session.origin + path;
}

/** What the server calls a list and its columns, for whoever asks for it. */
const inWords = ({ title, columns, rows }: Table): Table => ({
  title: say(title),
  columns: columns.map((column) => ({ ...column, title: say(column.title) })),
  rows,
});

/** A list as a file for spreadsheets. */
export function saveCsv(list: Table, session: Session) {
  const table = inWords(list);
  const content = Buffer.from(toCsv(table));
  return saveFile(`${table.title}.csv`, 'text/csv; charset=utf-8', content, session);
}

/** A list on paper. */
export function savePdf(list: Table, session: Session) {
  const table = inWords(list);
  return saveFile(`${table.title}.pdf`, 'application/pdf', toPdf(table), session);
}

/** The file behind an address "/file/<id>/<name>". Pictures have addresses of their own. */
export function findFile(path: string) {
  const [, , id] = path.split('/');
  const found = row<StoredFile>('SELECT type, content FROM file WHERE id = ?', id);
  return found && /^(text\/csv|application\/pdf)/.test(found.type) ? found : undefined;
}
