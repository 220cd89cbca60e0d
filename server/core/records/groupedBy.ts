export function groupedBy<Row, Key>(list: Iterable<Row>, keyOf: (row: Row) => Key) {
  const groups = new Map<Key, Row[]>();
  for (const row of list) {
    const known = groups.get(keyOf(row));
    if (known) known.push(row);
    else groups.set(keyOf(row), [row]);
  }
  return groups;
}
