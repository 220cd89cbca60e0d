export interface CodedRegion {
  label: string;
  value: string;
  children?: CodedRegion[];
}

/**
 * The codes of places within each other by their names. A name that is only part of one, such as "杭州",
 * serves where no place is called so; a missing one fits nothing.
 */
export function matchRegion(
  regions: readonly CodedRegion[],
  [name, ...rest]: readonly string[],
): string[] | undefined {
  if (!name) return;
  const named = regions.filter(({ label }) => label === name);
  const similar = regions.filter(({ label }) => label !== name && label.includes(name));
  for (const { value, children = [] } of [...named, ...similar]) {
    if (!rest.length) return [value];
    const below = matchRegion(children, rest);
    if (below) return [value, ...below];
  }
}
