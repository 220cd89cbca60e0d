import { onWrite, rows } from '../core/db';
import { push } from '../core/push';

/** Written since their readers were told last. */
const written = new Set<number>();
onWrite((kind, record) => {
  if (kind === 'message' && record?.readFlag === 0) written.add(Number(record.id));
});

/** Shows people on their devices what came for them to read. */
export function tellReaders() {
  // What a refused request wrote isn't there.
  const stored = rows<{ id: number; data: string; unitId: number }>(
    `SELECT id, data, unitId FROM rec
     WHERE kind = 'message' AND id IN (SELECT value FROM json_each(?))`,
    JSON.stringify([...written]),
  );
  written.clear();
  for (const { id, data, unitId } of stored) {
    const { userId, title, content, tagOne, proDate, staffId, token, ...rest } = JSON.parse(data);
    const body = { ...rest.body, title, text: content };
    const custom = { proDate, staffId, token };
    push({ id, type: 'message', tagOne, body, custom }, { unitId, userId });
  }
}
