export const deviceLanguages = (): readonly string[] => globalThis.navigator?.languages ?? [];
