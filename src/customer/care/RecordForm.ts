import { makeAutoObservable, observableRef } from 'mobx';

const textOf = (value: unknown) =>
  value && typeof value === 'object' ? JSON.stringify(value) : String(value ?? '');

/**
 * A record that somebody edits: what he changed, over what is known. Only the changes are sent, so that
 * others keep what they changed meanwhile.
 */
export class RecordForm<Row extends object> {
  known: Partial<Row>;
  changes: Partial<Row> = {};

  constructor(known: Partial<Row> = {}) {
    this.known = known;
    makeAutoObservable(this, { known: observableRef, changes: observableRef }, { autoBind: true });
  }

  get record(): Partial<Row> {
    return { ...this.known, ...this.changes };
  }

  get hasChanges() {
    return Object.keys(this.changes).length > 0;
  }

  load(known: Partial<Row>) {
    this.known = known;
  }

  /** A field that gets back what it had is unchanged. */
  change(fields: Partial<Row>) {
    const all = Object.entries({ ...this.changes, ...fields });
    const known = this.known as Record<string, unknown>;
    this.changes = Object.fromEntries(
      all.filter(([key, value]) => textOf(value) !== textOf(known[key])),
    ) as Partial<Row>;
  }

  /** What was changed is on the server. */
  finish() {
    this.known = this.record;
    this.changes = {};
  }
}
