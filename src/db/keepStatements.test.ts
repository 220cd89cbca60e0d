import { expect, test, vi } from 'vitest';
import { openDatabaseAsync } from '../platform/nodeSqlite';
import { keepStatements } from './keepStatements';

type Database = Parameters<typeof keepStatements>[0];

test('a question is prepared once, and its answers are those of each time', async () => {
  const db = (await openDatabaseAsync('kept')) as unknown as Database;
  const prepare = vi.spyOn(db, 'prepareAsync');
  keepStatements(db);

  async function run(query: string, ...values: number[]) {
    const statement = await db.prepareAsync(query);
    try {
      return await (await statement.executeAsync<object>(values)).getAllAsync();
    } finally {
      await statement.finalizeAsync();
    }
  }
  const ask = (id: number) => run('SELECT name FROM goods WHERE id = ?', id);

  await expect(ask(1)).rejects.toThrow('no such table');
  await run('CREATE TABLE goods (id, name)');
  await run("INSERT INTO goods VALUES (1, 'coat'), (2, 'hat')");
  expect(await Promise.all([ask(1), ask(2), ask(3)])).toEqual([
    [{ name: 'coat' }],
    [{ name: 'hat' }],
    [],
  ]);

  prepare.mockClear();
  await run("UPDATE goods SET name = 'cap' WHERE id = 2");
  expect(await ask(2)).toEqual([{ name: 'cap' }]);
  await run('DROP TABLE goods');
  await expect(ask(2)).rejects.toThrow('no such table');
  await run('CREATE TABLE goods (id, name)');
  expect(await ask(2)).toEqual([]);
  expect(prepare.mock.calls.map(([query]) => query.split(' ')[0])).toEqual([
    'UPDATE',
    'DROP',
    'CREATE',
    'SELECT',
  ]);
});
