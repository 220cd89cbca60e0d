/** The server that serves the page also answers its requests. */
export const defaultServerUrl = globalThis.location?.origin ?? 'http://localhost:4000';
