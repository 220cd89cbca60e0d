import { makeAutoObservable, observable } from 'mobx';

/** What is ticked in a list, also what earlier searches found. */
export class Ticked<Row> {
  /**
   * Everything that the list finds is meant, loaded or not, but for what was taken out again. Rows
   * that were ticked one by one are so again when it ends.
   */
  isAllMatching = false;
  private readonly byKey = observable.map<string, Row>({}, { deep: false });
  private readonly exceptions = observable.set<string>();

  /** Rows for which `canTick` says no are passed over. */
  constructor(
    private readonly idOf: (row: Row) => number | string,
    private readonly canTick: (row: Row) => boolean = () => true,
  ) {
    makeAutoObservable<Ticked<Row>, 'idOf' | 'canTick'>(this, {
      idOf: false,
      canTick: false,
      keyOf: false,
    });
  }

  keyOf(row: Row) {
    return String(this.idOf(row));
  }

  /** Those ticked one by one: none while all that match are meant. */
  get keys(): string[] {
    return this.isAllMatching ? [] : [...this.byKey.keys()];
  }

  get rows(): Row[] {
    return this.isAllMatching ? [] : [...this.byKey.values()];
  }

  get size() {
    return this.isAllMatching ? 0 : this.byKey.size;
  }

  /** All that match are meant, and nobody was taken out. */
  get isEverything() {
    return this.isAllMatching && !this.exceptions.size;
  }

  /** The keys that "all that match" doesn't mean. */
  get takenOut(): string[] {
    return [...this.exceptions];
  }

  /** Rows ask it: a tick draws only its own row again. */
  has(row: Row): boolean {
    const key = this.keyOf(row);
    if (!this.isAllMatching) return this.byKey.has(key);
    return this.canTick(row) && !this.exceptions.has(key);
  }

  hasAll(rows: readonly Row[]): boolean {
    const some = rows.filter((row) => this.canTick(row) || this.has(row));
    return some.length > 0 && some.every((row) => this.has(row));
  }

  /** How many are meant, of `total` that match. Who was taken out may not be among them any more. */
  count(rows: readonly Row[], total: number): number {
    if (!this.isAllMatching) return this.size;
    return total - rows.filter((row) => this.exceptions.has(this.keyOf(row))).length;
  }

  toggle(row: Row) {
    if (!this.canTick(row)) return;
    const key = this.keyOf(row);
    if (this.isAllMatching) {
      if (!this.exceptions.delete(key)) this.exceptions.add(key);
    } else if (!this.byKey.delete(key)) this.byKey.set(key, row);
  }

  /**
   * Who types a number into a row means it, from the first digit on: ticked only when the field is
   * left, the row would lose its tick again to a tap on "select all". Who empties it doesn't.
   */
  type(row: Row, num: number) {
    if (num > 0 !== this.has(row)) this.toggle(row);
  }

  /** Ticks these rows or, where they all are, takes their ticks away. Others stay as they are. */
  toggleAll(rows: readonly Row[]) {
    this.isAllMatching = false;
    this.setAll(rows, !this.hasAll(rows));
  }

  setAll(rows: readonly Row[], isOn: boolean) {
    this.isAllMatching = false;
    for (const row of rows) if (this.canTick(row) && this.has(row) !== isOn) this.toggle(row);
  }

  setAllMatching(isOn: boolean) {
    this.isAllMatching = isOn;
    this.exceptions.clear();
  }

  /** Ticks everything that matches, or nothing. Without rows on show nobody knows what would match. */
  toggleEverything(rows: readonly Row[]) {
    const isOn = !this.isEverything && rows.length > 0;
    this.clear();
    this.setAllMatching(isOn);
  }

  /** A ticked row as it is now. */
  renew(row: Row) {
    const key = this.keyOf(row);
    if (this.byKey.has(key)) this.byKey.set(key, row);
  }

  clear() {
    this.setAllMatching(false);
    this.byKey.clear();
  }
}
