/** Where the local server answers when no other server is set. */
export const defaultServerUrl = 'http://localhost:4000';
