import type { SQLiteDatabase, SQLiteStatement } from 'expo-sqlite';

const MOST_KEPT = 30;

/**
 * A search asks the same with each letter, and to prepare and end a statement takes longer than most
 * answers: what reads stays prepared. The database ends what is left when it closes.
 */
export function keepStatements(db: Pick<SQLiteDatabase, 'prepareAsync'>) {
  const prepare = db.prepareAsync.bind(db);
  /** Those that nobody uses now, by their text, the last used one last. */
  const kept = new Map<string, SQLiteStatement>();

  function take(query: string) {
    const statement = kept.get(query);
    kept.delete(query);
    return statement;
  }

  async function keep(query: string, statement: SQLiteStatement) {
    // The same may have been asked twice at once.
    const former = take(query);
    kept.set(query, statement);
    await former?.finalizeAsync();
    const [oldest] = kept.keys();
    if (kept.size > MOST_KEPT) await take(oldest)?.finalizeAsync();
  }

  db.prepareAsync = async (query) => {
    const statement = take(query) ?? (await prepare(query));
    if (!query.startsWith('SELECT')) return statement;
    let isReadToEnd = false;
    return {
      async executeAsync(values: never) {
        const result = await statement.executeAsync(values);
        const { changes, lastInsertRowId } = result;
        async function getAllAsync() {
          const rows = await result.getAllAsync();
          isReadToEnd = true;
          return rows;
        }
        return { changes, lastInsertRowId, getAllAsync };
      },
      // One that failed could keep others from writing, and its end only tells the same error again.
      finalizeAsync: () =>
        isReadToEnd ? keep(query, statement) : statement.finalizeAsync().catch(() => undefined),
    } as SQLiteStatement;
  };
}
