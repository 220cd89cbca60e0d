/** What a phone has brought, and what it is to keep from now on. */
interface Phone {
  cookies: URLSearchParams;
  kept: Map<string, string>;
}

let phone: Phone | undefined;

/**
 * Answers a customer's phone, which has brought these cookies, and says which ones it is to keep. What brings
 * `undefined` may be anybody's, and keeps none.
 */
export function answerPhone<T>(brought: string | undefined, work: () => T) {
  const outer = phone;
  const kept = new Map<string, string>();
  const cookies = new URLSearchParams(brought?.replaceAll('; ', '&'));
  phone = brought === undefined ? undefined : { cookies, kept };
  try {
    return { answer: work(), kept };
  } finally {
    phone = outer;
  }
}

/** Whether what is proved on the asking device is known there next time. */
export const keepsCookies = () => Boolean(phone);

export const cookie = (name: string) => phone?.kept.get(name) ?? phone?.cookies.get(name);

export const keepCookie = (name: string, value: string) => phone?.kept.set(name, value);
