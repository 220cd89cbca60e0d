let openAddress: string | undefined;

/** Under which address the shop's network reaches this server; nothing where it is closed. */
export function openTo(address?: string) {
  openAddress = address;
}

/** For what others open on a device of their own: who works on this computer has it under "localhost". */
export const visitorAddress = (session: { origin: string }, path: string) =>
  (openAddress ?? session.origin) + path;
