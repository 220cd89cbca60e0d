import type { SQLiteDatabase, SQLiteStatement } from 'expo-sqlite';
import { t } from '../core/texts/i18n';
import { AppLogger } from '../core/usage/AppLogger';
import { LogTypeEnum } from '../core/usage/LogTypeEnum';
import { dbConfigure } from './dbConfigure';

/** Beyond it a statement only repeats itself, row after row. */
const LOGGED_LENGTH = 500;
const MOST_KEPT = 30;

/** An open file. It has one connection: what is asked during a transaction is asked within it. */
export class LocalDatabase {
  /**
   * A search asks the same with each letter, and to prepare and end a statement takes longer than most answers: what
   * reads stays prepared. Here is what nobody uses now, the last used one last. The database ends it when it closes.
   */
  private readonly kept = new Map<string, SQLiteStatement>();

  constructor(
    private readonly connection: Pick<SQLiteDatabase, 'prepareAsync' | 'closeAsync'>,
    private readonly onError: (error: unknown) => void,
  ) {}

  // biome-ignore lint/suspicious/noExplicitAny: Who asks knows what he gets.
  async query<Row = any>(sql: string, values: unknown[] = []): Promise<Row[]> {
    const text = sql.slice(0, LOGGED_LENGTH);
    if (dbConfigure.logSqlStatements) AppLogger.log(LogTypeEnum.DataBaseLog, text);
    try {
      return await this.run<Row>(sql, values);
    } catch (cause) {
      // Nobody at a till reads SQL: what the database itself says stands in the log, and as the `cause`.
      AppLogger.log(LogTypeEnum.DataBaseLog, `${cause} in ${text}`);
      this.onError(cause);
      throw new Error(t('serverRefused'), { cause });
    }
  }

  private async run<Row>(sql: string, values: unknown[]) {
    const statement = this.take(sql) ?? (await this.connection.prepareAsync(sql));
    try {
      const result = await statement.executeAsync<Row>(values as never);
      const rows = await result.getAllAsync();
      await (sql.startsWith('SELECT') ? this.keep(sql, statement) : statement.finalizeAsync());
      return rows;
    } catch (error) {
      // Left open it could keep others from writing, and its end only tells the same error again.
      await statement.finalizeAsync().catch(() => undefined);
      throw error;
    }
  }

  private take(sql: string) {
    const statement = this.kept.get(sql);
    this.kept.delete(sql);
    return statement;
  }

  private async keep(sql: string, statement: SQLiteStatement) {
    // The same may have been asked twice at once.
    const former = this.take(sql);
    this.kept.set(sql, statement);
    await former?.finalizeAsync();
    const [oldest] = this.kept.keys();
    if (this.kept.size > MOST_KEPT) await this.take(oldest)?.finalizeAsync();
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
