/** Names of letters may be longer than those of Chinese characters, of which each says as much as three. */
export const nameLimit = (name: string, characters: number) =>
  Math.max(characters, characters * 3 - 2 * (name.match(/\p{Script=Han}/gu)?.length ?? 0));
