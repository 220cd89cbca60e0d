import { createHash, randomUUID } from 'node:crypto';
import { noteExport } from '../background/tasks';
import type { Session } from '../people/session';
import { row, run } from '../records/db';
import type { Table } from '../records/tables';
import { say } from '../texts/say';
import { toPdf } from './pdf';
import { toWorkbook, WORKBOOK } from './workbook';

interface StoredFile {
  type: string;
  content: Uint8Array;
}

/** Stores a file and gives the path of its download. */
function saveFile(id: string, name: string, type: string, content: Uint8Array) {
  // The database takes none but plain bytes where a test has a browser's.
  run('INSERT OR REPLACE INTO file VALUES(?, ?, ?)', id, type, Uint8Array.from(content));
  return `/file/${id}/${encodeURIComponent(name)}`;
}

/** What the server calls a list and its columns, for whoever asks for it. */
const inWords = ({ title, columns, rows }: Table): Table => ({
  title: say(title),
  columns: columns.map((column) => ({ ...column, title: say(column.title) })),
  rows,
});

/** A list as a file for spreadsheets, which its reader finds again among his exports. */
export function saveTable(list: Table, session: Session) {
  const table = inWords(list);
  const name = `${table.title}.xlsx`;
  // Who isn't told it can't guess it.
  const path = saveFile(randomUUID(), name, WORKBOOK, toWorkbook(table));
  noteExport(name, path, session);
  return session.origin + path;
}

/** A list on paper, to look at: nobody is told of it, and what was seen before is the same file. */
export function savePdf(list: Table, session: Session) {
  const table = inWords(list);
  // Only who knows all that stands in it could guess it.
  const id = createHash('sha256')
    .update(JSON.stringify([session.unitId, table]))
    .digest('hex');
  return session.origin + saveFile(id, `${table.title}.pdf`, 'application/pdf', toPdf(table));
}

/** The file behind an address "/file/<id>/<name>". Pictures have addresses of their own. */
export function findFile(path: string) {
  const [, , id] = path.split('/');
  const found = row<StoredFile>('SELECT type, content FROM file WHERE id = ?', id);
  return found && /^(text\/csv|application\/)/.test(found.type) ? found : undefined;
}
