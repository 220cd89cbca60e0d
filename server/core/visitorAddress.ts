let openAddress: string | undefined;
let openApp: string | undefined;

/**
 * Under which address the shop's network reaches this server, and under which the application works there;
 * nothing where it is closed.
 */
export function openTo(address?: string, app?: string) {
  openAddress = address;
  openApp = app;
}

/** For what others open on a device of their own: who works on this computer has it under "localhost". */
export const visitorAddress = (session: { origin: string }, path: string) =>
  (openAddress ?? session.origin) + path;

/** The same for what the application itself opens. */
export const appAddress = (session: { origin: string }, path: string) =>
  (openApp ?? session.origin) + path;
