/** Names of letters may be longer than those of Chinese characters, of which each says as much as three. */
export const nameLimit = (name: string, characters: number) =>
  /\p{Script=Han}/u.test(name) ? characters : characters * 3;
