/** A local table as questions and the synchronisation know it. `type` exists for the compiler only. */
export interface Table<Row> {
  type: Row;
  tableName: string;
  /** The columns in their order, each with its definition in SQL. */
  columns: { [Column in keyof Row & string]: string };
}

/** The same, whatever its rows hold. */
export type AnyTable = Pick<Table<unknown>, 'tableName'> & {
  columns: Record<string, string>;
};

export function defineTable<Row>(tableName: string, columns: Table<Row>['columns']): Table<Row> {
  return { tableName, columns } as Table<Row>;
}
