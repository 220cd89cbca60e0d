/** So many of the names, or all of them, in every choice and order. */
export function ordersOf(names: readonly string[], num = names.length): string[][] {
  if (!num) return [[]];
  return names.flatMap((name) => {
    const others = names.filter((one) => one !== name);
    return ordersOf(others, num - 1).map((rest) => [name, ...rest]);
  });
}
