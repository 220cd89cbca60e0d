import { expect, test, vi } from 'vitest';
import { openDatabaseAsync } from '../platform/nodeSqlite';
import { LocalDatabase } from './LocalDatabase';

test('a question is prepared once, and its answers are those of each time', async () => {
  const connection = await openDatabaseAsync('kept');
  const prepare = vi.spyOn(connection, 'prepareAsync');
  const db = new LocalDatabase(connection as never, () => undefined);
  const ask = (id: number) => db.query('SELECT name FROM goods WHERE id = ?', [id]);
  const lacksTable = { cause: expect.objectContaining({ message: 'no such table: goods' }) };

  await expect(ask(1)).rejects.toMatchObject(lacksTable);
  await db.query('CREATE TABLE goods (id, name)');
  await db.query("INSERT INTO goods VALUES (1, 'coat'), (2, 'hat')");
  expect(await Promise.all([ask(1), ask(2), ask(3)])).toEqual([
    [{ name: 'coat' }],
    [{ name: 'hat' }],
    [],
  ]);

  prepare.mockClear();
  await db.query("UPDATE goods SET name = 'cap' WHERE id = 2");
  expect(await ask(2)).toEqual([{ name: 'cap' }]);
  await db.query('DROP TABLE goods');
  await expect(ask(2)).rejects.toMatchObject(lacksTable);
  await db.query('CREATE TABLE goods (id, name)');
  expect(await ask(2)).toEqual([]);
  expect(prepare.mock.calls.map(([query]) => query.split(' ')[0])).toEqual([
    'UPDATE',
    'DROP',
    'CREATE',
    'SELECT',
  ]);
});
