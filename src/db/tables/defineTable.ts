/** A local table as the mapper and the synchronisation know it. `type` exists for the compiler only. */
export interface Table<Row> {
  type: Row;
  name: string;
  tableName: string;
  /** The columns in their order, each with its definition in SQL. */
  columns: { [Column in keyof Row & string]: string };
}

/** The same, whatever its rows hold. */
export type AnyTable = Pick<Table<unknown>, 'name' | 'tableName'> & {
  columns: Record<string, string>;
};

export function defineTable<Row>(
  name: string,
  tableName: string,
  columns: Table<Row>['columns'],
): Table<Row> {
  return { name, tableName, columns } as Table<Row>;
}
