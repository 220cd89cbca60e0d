export interface Region {
  label: string;
  /** The name in Latin letters, which not every server knows. */
  latin?: string;
  children?: Region[];
}

const LEVELS = 3;

/** The chosen place on each level: the named one, else the first. */
export function resolveArea(regions: readonly Region[], names: readonly string[]) {
  const columns: { options: readonly Region[]; chosen: string }[] = [];
  let options = regions;
  for (let level = 0; level < LEVELS && options.length; level += 1) {
    const region = options.find(({ label }) => label === names[level]) ?? options[0];
    columns.push({ options, chosen: region.label });
    options = region.children ?? [];
  }
  return columns;
}

/** The same places in Latin letters, as far as these are known. */
export function latinNames(regions: readonly Region[], names: readonly string[]) {
  let options = regions;
  return names.map((name) => {
    const region = options.find(({ label }) => label === name);
    options = region?.children ?? [];
    return region?.latin ?? name;
  });
}
