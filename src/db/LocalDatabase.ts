import type { SQLiteDatabase } from 'expo-sqlite';
import { t } from '../core/texts/i18n';
import { AppLogger } from '../core/usage/AppLogger';
import { LogTypeEnum } from '../core/usage/LogTypeEnum';
import { dbConfigure } from './dbConfigure';
import { keepStatements } from './keepStatements';

/** Beyond it a statement only repeats itself, row after row. */
const LOGGED_LENGTH = 500;

/** An open file. It has one connection: what is asked during a transaction is asked within it. */
export class LocalDatabase {
  constructor(
    private readonly connection: Pick<SQLiteDatabase, 'prepareAsync' | 'closeAsync'>,
    private readonly onError: (error: unknown) => void,
  ) {
    keepStatements(connection);
  }

  // biome-ignore lint/suspicious/noExplicitAny: Who asks knows what he gets.
  async query<Row = any>(sql: string, values: unknown[] = []): Promise<Row[]> {
    const text = sql.slice(0, LOGGED_LENGTH);
    if (dbConfigure.logSqlStatements) AppLogger.log(LogTypeEnum.DataBaseLog, text);
    try {
      const statement = await this.connection.prepareAsync(sql);
      try {
        const result = await statement.executeAsync<Row>(values as never);
        return await result.getAllAsync();
      } finally {
        await statement.finalizeAsync();
      }
    } catch (cause) {
      // Nobody at a till reads SQL: what the database itself says stands in the log, and as the `cause`.
      AppLogger.log(LogTypeEnum.DataBaseLog, `${cause} in ${text}`);
      this.onError(cause);
      throw new Error(t('serverRefused'), { cause });
    }
  }

  async transaction<Result>(work: (db: LocalDatabase) => Promise<Result>) {
    await this.query('BEGIN');
    try {
      const result = await work(this);
      await this.query('COMMIT');
      return result;
    } catch (error) {
      await this.query('ROLLBACK').catch(() => undefined);
      throw error;
    }
  }

  close() {
    return this.connection.closeAsync();
  }
}
