import { randomUUID } from 'node:crypto';
import { tillsTurn } from '../background/longWork';
import { row, rows, run } from '../records/db';

/** As much as is written, or read, between two requests of a till. */
const PIECE_BYTES = 512 * 1024;

/** Keeps a film in pieces: at once it would take a second, in which nobody is answered. */
export async function takeFilm(type: string, content: Uint8Array) {
  const id = randomUUID();
  for (let place = 0; place < content.length; place += PIECE_BYTES) {
    const piece = Uint8Array.from(content.subarray(place, place + PIECE_BYTES));
    run('INSERT INTO filmPiece VALUES(?, ?, ?, ?)', id, place, type, piece);
    await tillsTurn();
  }
  return id;
}

function* piecesOf(id: string) {
  for (const { place } of rows<{ place: number }>(
    'SELECT place FROM filmPiece WHERE id = ? ORDER BY place',
    id,
  )) {
    const piece = row<{ content: Uint8Array }>(
      'SELECT content FROM filmPiece WHERE id = ? AND place = ?',
      id,
      place,
    );
    if (piece) yield piece.content;
  }
}

export function findFilm(id: string) {
  const found = row<{ type: string; size: number | null }>(
    'SELECT min(type) type, sum(length(content)) size FROM filmPiece WHERE id = ?',
    id,
  );
  return found?.size ? { type: found.type, size: found.size, pieces: piecesOf(id) } : undefined;
}
