let brought: string | undefined;
let kept = new Map<string, string>();

/**
 * Answers a customer's phone, which has brought these cookies; says which ones it is to keep. What brings
 * `undefined` may be anybody's: it keeps none.
 */
export function answerPhone<T>(cookies: string | undefined, work: () => T) {
  const outer = { brought, kept };
  [brought, kept] = [cookies, new Map()];
  try {
    return { answer: work(), kept };
  } finally {
    ({ brought, kept } = outer);
  }
}

export const broughtCookie = (name: string) =>
  new URLSearchParams(brought?.replaceAll('; ', '&')).get(name);

export function keepCookie(name: string, value: string) {
  if (brought !== undefined) kept.set(name, value);
}
